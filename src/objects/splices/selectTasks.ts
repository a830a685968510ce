import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { containsText } from '../../core/display/containsText.ts';
import { compareNumbers, naturalCompare } from '../../core/display/naturalCompare.ts';

interface Wish {
  /** The cabinet, closure or POP that the splices must concern. */
  readonly objectId?: string | undefined;
  readonly search: string;
  /** The line identifiers of cables whose mark matches the search. */
  readonly markedLines?: readonly string[];
  /** "active" or "done"; any other value selects both. */
  readonly state: string;
  /** "status" or "updated"; any other value sorts by name. */
  readonly sort: string;
}

/** Filters and sorts the splices of a list. */
export function selectTasks(tasks: readonly SpliceTask[], wish: Wish): SpliceTask[] {
  return tasks
    .filter((task) => isListed(task) && concerns(task, wish.objectId) && matches(task, wish))
    .sort((a, b) => compareBy(wish.sort, a, b) || compareNames(a, b));
}

function isListed({ targetKind, targetTube, evs }: SpliceTask): boolean {
  return targetKind !== 'HOUSE_DROP' && (targetTube !== null || evs !== null);
}

/** A splice also concerns the cabinets where its cables end, although nothing is spliced there. */
function concerns({ muffeId, popId, sourceTube, targetTube }: SpliceTask, objectId: string | undefined) {
  const places = [muffeId, popId, sourceTube.connection.kvzId, targetTube?.connection.kvzId];
  return objectId === undefined || places.includes(objectId);
}

function matches(
  { progress, plan, sourceTube, targetTube }: SpliceTask,
  { search, state, markedLines = [] }: Wish,
): boolean {
  if (state === 'active' && progress.completed) return false;
  if (state === 'done' && !progress.completed) return false;
  const place = plan.muffe ? plan.muffe.schacht.address : plan.pop?.designation;
  const cables = [sourceTube, targetTube].flatMap((tube) => tube?.connection ?? []);
  return (
    containsText([...cables.map(({ cableDesignation }) => cableDesignation), place], search) ||
    cables.some(({ lineIdentifier }) => markedLines.includes(lineIdentifier))
  );
}

function compareBy(sort: string, a: SpliceTask, b: SpliceTask): number {
  if (sort === 'status') return Number(a.progress.completed) - Number(b.progress.completed);
  if (sort === 'updated') return Date.parse(b.progress.updatedAt) - Date.parse(a.progress.updatedAt);
  return 0;
}

function compareNames(a: SpliceTask, b: SpliceTask): number {
  const cableOf = ({ sourceTube }: SpliceTask) => sourceTube.connection.cableDesignation ?? '';
  return (
    naturalCompare(cableOf(a), cableOf(b)) ||
    compareNumbers(a.sourceTube.number, b.sourceTube.number) ||
    Number(isAtPop(a)) - Number(isAtPop(b)) ||
    compareNumbers(a.evs?.number, b.evs?.number) ||
    compareNumbers(a.targetTube?.number, b.targetTube?.number)
  );
}

function isAtPop({ plan }: SpliceTask): boolean {
  return plan.pop != null;
}
