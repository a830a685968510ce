import type { AllowedEditor } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { findingId, looseTubesOf, placesOf, ruleOf, type TaskType } from '../findings.ts';
import type { Subject, Survey } from '../Survey.ts';
import { idOfRow } from '../workbook/recordIds.ts';
import type { Misnamed, MisnamedIn } from './findMisnamed.ts';

/** Findings that one decision resolves. */
export interface Task {
  readonly id: string;
  readonly type: TaskType;
  readonly editor: AllowedEditor;
  readonly subject: Omit<Subject, 'key' | 'kind'> & { readonly kind: string };
  readonly issues: readonly ImportIssue[];
  /** The records that are meant, if the task is about wrong ids in their own rows. */
  readonly misnamed: readonly Misnamed[];
}

export const POP_TASK = 'group:pop-root';

/** Returns the id of the task about a cable's ends. */
export function endpointTaskOf(cableId: string): string {
  return `group:cable:${cableId}`;
}

/**
 * Lists the tasks in the order of the sheets, which leads from the POP through the cables to the splices. Missing
 * sheets come first, since much follows from them. Header counts of cabinets come last, since they follow from the
 * splices.
 */
export function listTasks(survey: Survey, misnamedIn: MisnamedIn): Task[] {
  const tasks = collectTasks(survey, misnamedIn);
  const rank = ({ type, subject }: Task) =>
    type === 'HEADER_DETAIL_MISMATCH' ? 2 : subject.kind === 'SHEET' ? 0 : 1;
  return tasks.sort((a, b) => rank(a) - rank(b));
}

function collectTasks(survey: Survey, misnamedIn: MisnamedIn): Task[] {
  const tasks = new Map<string, Task & { readonly issues: ImportIssue[]; readonly misnamed: Misnamed[] }>();
  for (const issue of survey.model.issues) {
    const misnamed = misnamedIn(issue);
    const rule = misnamed ? misnamedRecord : ruleOf(issue);
    const subject = survey.subject(misnamed?.key) ?? findSubject(survey, issue, rule.task);
    const isLost = subject.kind === 'ROWS' && !withoutObject.includes(rule.editor);
    // A finding without a known object becomes part of a task about its rows.
    const { task: type, editor } = isLost ? lostRows : rule;
    const ownId = isLost ? `group:rows:${subject.id}` : nameTask(survey, issue, type, subject.id);
    const id = misnamed ? `group:misnamed:${misnamed.sheet}` : ownId;
    const task = tasks.get(id) ?? { id, type, editor, subject, issues: [], misnamed: [] };
    tasks.set(id, task);
    task.issues.push(issue);
    if (misnamed && !task.misnamed.some(({ row }) => row === misnamed.row)) task.misnamed.push(misnamed);
  }
  return [...tasks.values()];
}

const misnamedRecord = { task: 'RECORD_MISNAMED', editor: 'INFO_ONLY' } as const;
const lostRows = { task: 'GENERIC', editor: 'INFO_ONLY' } as const;
/** Editors that open without an object. */
const withoutObject: readonly AllowedEditor[] = ['POP_EDITOR', 'RESERVE_EDITOR'];

function findSubject(survey: Survey, issue: ImportIssue, type: TaskType): Task['subject'] {
  // One task contains the reserves of all places.
  if (type === 'RESERVE_REVIEW') return { kind: 'RESERVE', id: 'reserves', label: '' };
  const isAboutPop = type === 'POP_UNDEFINED' || type === 'MULTIPLE_POPS';
  const subject = isAboutPop ? survey.subject(survey.model.pops[0]?.key) : survey.subjectOf(issue);
  const [place] = placesOf(issue);
  // The POP as a whole doesn't help the user to find one of its many positions.
  if (subject && (isAboutPop || subject.kind !== 'POP' || place?.sheet !== 'EVSSpliceMap')) return subject;
  if (place) return { kind: 'ROWS', id: idOfRow(place), label: '' };
  const source = issue.lineage?.sheet ?? survey.model.sourceMeta.fileName;
  return { kind: 'SHEET', id: source, label: source };
}

function nameTask(survey: Survey, issue: ImportIssue, type: TaskType, objectId: string): string {
  switch (type) {
    case 'POP_UNDEFINED':
      return POP_TASK;
    case 'MULTIPLE_POPS':
      return 'group:multiple-pops';
    case 'RESERVE_REVIEW':
      return 'group:reserves';
    case 'CABLE_ENDPOINT_MISSING':
      return endpointTaskOf(objectId);
    case 'EVS_UNASSIGNED':
      return `group:evs:${objectId}`;
    case 'MUFFE_SPLICE_REVIEW':
      return `group:muffe-splice:${objectId}`;
    case 'MUFFE_UNALLOCATED_TUBES':
      return `group:muffe-unallocated:${objectId}:${survey.idOf(looseTubesOf(issue)?.cableKey ?? '')}`;
    // One task for all connections, since planners mostly review either all of them or none.
    case 'CABLE_REVIEW':
      return 'group:cable-review';
    case 'CONDUIT_INFO':
      return `group:conduit:${survey.cableOf(issue.objectKey ?? '')?.microduct.rawSpec}`;
    case 'GENERIC': {
      const { editor } = ruleOf(issue);
      const { code, lineage, details } = issue;
      // A missing id gets a separate task, since it may need a new row.
      if (code === 'REFERENCE_NOT_FOUND' && editor === 'INFO_ONLY') return `group:cell:${findingId(issue)}`;
      // Without an editor, cells are corrected column by column. An editor corrects all findings of an object at
      // once.
      if (editor === 'INFO_ONLY') return `group:cells:${code} ${lineage?.sheet} ${details?.field ?? ''}`;
      // Mere information stays separate from findings that block the import.
      return `group:${editor}:${objectId}${issue.requiresResolutionBeforeApply ? '' : ':info'}`;
    }
    default:
      return `group:${type}:${objectId}`;
  }
}
