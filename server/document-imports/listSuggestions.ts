/*
 * Collects the splices and reserves of an import that belong to one closure or POP, in a form that
 * a plan can take up. Keys are resolved with `locateIn`, so only objects that exist by now count.
 * Each selected item at the owner is read into a suggestion or a reason code, and the codes become
 * diagnostics.
 */
import { z } from 'zod';
import type { PlanningPreview } from '../../src/core/contracts/documentPlanning.ts';
import { PositionCode } from '../../src/core/contracts/enumerations.ts';
import { Refusal } from '../Refusal.ts';
import type { EvsProposalRecord } from '../records/corrections.ts';
import type { ApplicationItemRecord, ApplicationRecord } from '../records/documents.ts';
import type { TubeRecord } from '../records/network.ts';
import type { PlanOwner } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Locate } from './creatableKinds.ts';
import { locateIn } from './findReferred.ts';

/** A splice or reserve from an applied import. */
export interface Suggestion {
  /**
   * `PAIR` joins two tubes, `EVS` puts one on an EVS and `RESERVE` sets one aside.
   */
  readonly kind: 'PAIR' | 'EVS' | 'RESERVE';
  /** The same tubes have the same key in every import. */
  readonly key: string;
  /** The tube of the main cable if there are two tubes. */
  readonly source: TubeRecord;
  /**
   * Set only for `PAIR`, where it is the cabinet's tube.
   */
  readonly target: TubeRecord | null;
  readonly evsNumber: number | null;
  /** Cassette and position on the EVS. Null if the import doesn't contain them. */
  readonly place: Pick<EvsProposalRecord, 'cassetteNumber' | 'positionCode'>;
  readonly regionIds: readonly string[];
}

/**
 * Both values are needed. If one is missing or invalid, the place counts as unknown as a whole.
 */
const Place = z.object({ cassetteNumber: z.int(), positionCode: PositionCode });

type Diagnostic = PlanningPreview['diagnostics'][number];

/** The splices and reserves that an import suggests for a closure or POP. Incomplete ones are in `diagnostics`. */
export function listSuggestions(
  project: ProjectRecord,
  { items }: ApplicationRecord,
  { ownerId }: PlanOwner,
): { readonly suggestions: Suggestion[]; readonly diagnostics: Diagnostic[] } {
  const locate = locateIn(items);
  const suggestions: Suggestion[] = [];
  const diagnostics: Diagnostic[] = [];
  for (const item of items) {
    const isSplice = item.objectType === 'SpliceAssignment' || item.objectType === 'SpliceReserve';
    if (!isSplice || !item.selected || item.action !== 'CREATE') continue;
    // An owner that can't be located gives undefined, so its items are passed over without a
    // diagnostic.
    if (findId(locate, item.fields.ownerKey) !== ownerId) continue;
    const read = readSuggestion(project, ownerId, item, locate);
    if (typeof read === 'string') {
      diagnostics.push({ sourceKey: item.id, category: 'REVIEW', reason: read });
    } else if (!suggestions.some(({ key }) => key === read.key)) {
      // The first item with a key wins. A later one is dropped even if its cassette or position
      // differs, since the key doesn't contain the place.
      suggestions.push(read);
    }
  }
  return { suggestions, diagnostics };
}

/** Returns a reason code instead if data is missing. */
function readSuggestion(
  project: ProjectRecord,
  ownerId: string,
  { objectType, fields, entryId }: ApplicationItemRecord,
  locate: Locate,
): Suggestion | string {
  const tubeOf = (cableKey: unknown, number: unknown) => {
    const cable = project.cables.get(findId(locate, cableKey) ?? '');
    // Tubes count only if their cable has an end at this owner.
    const isHere = cable?.ends.some(({ point }) => point.id === ownerId);
    // Tube 3 is at index 2. A number beyond the last tube finds nothing.
    return project.tubes.get((isHere && cable?.tubeIds[Number(number) - 1]) || '');
  };
  const cabinetTube = tubeOf(fields.sourceCableKey, fields.sourceTube);
  const mainTube = tubeOf(fields.targetCableKey, fields.targetTube);
  const evsNumber = typeof fields.evsNumber === 'number' ? fields.evsNumber : null;
  const place = Place.safeParse(fields).data ?? { cassetteNumber: null, positionCode: null };
  const regionIds = project.importEntries.get(entryId ?? '')?.regionIds ?? [];
  const suggest = (kind: Suggestion['kind'], source: TubeRecord, target: TubeRecord | null): Suggestion => {
    // Tube `t1` on EVS 4 gives `EVS t1 4`, and main tube `m2` with cabinet tube `c1` gives `PAIR
    // m2 c1`.
    const key = [kind, source.id, target?.id ?? evsNumber ?? ''].join(' ');
    return { kind, key, source, target, evsNumber, place, regionIds };
  };
  if (cabinetTube === undefined) return 'UNKNOWN_PHYSICAL_END';
  if (objectType === 'SpliceReserve') return suggest('RESERVE', cabinetTube, null);
  // `locate` can't refuse here, because the caller has already resolved the same key.
  if (locate(String(fields.ownerKey)).kind === 'Pop') {
    return evsNumber === null ? 'EVS_REFERENCE_REQUIRED' : suggest('EVS', cabinetTube, null);
  }
  // The main cable's tube comes first, although the item names it as the target.
  return mainTube ? suggest('PAIR', mainTube, cabinetTube) : 'UNKNOWN_PHYSICAL_END';
}

/** Undefined if the object wasn't imported. */
function findId(locate: Locate, key: unknown): string | undefined {
  try {
    return locate(String(key)).id;
  } catch (error) {
    // Only a refusal means that the object is absent. Other errors are passed on, so they don't
    // look like missing data.
    if (error instanceof Refusal) return undefined;
    throw error;
  }
}
