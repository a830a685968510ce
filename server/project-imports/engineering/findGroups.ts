import type { ActionKind } from '../../../src/core/contracts/engineeringActions.ts';
import type { EngineeringGroup, GroupSeverity } from '../../../src/core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { groupBy } from '../../../src/core/display/groupBy.ts';
import { findDeferrals, findingId, looseTubesOf, placesOf, ruleOf } from '../findings.ts';
import { findTubes } from '../findTubes.ts';
import type { FullImport } from '../modelOf.ts';
import { type Survey, surveyOf } from '../Survey.ts';
import { correctSheets } from '../workbook/correctSheets.ts';
import { listNamedIds } from '../workbook/listNamedIds.ts';
import { idOfRow } from '../workbook/recordIds.ts';
import { type IssueCode, type IssueLanguage, writePlace } from '../writeIssue.ts';
import { type CableAtPop, findCablesAtPop } from './describeEvs.ts';
import { describeKeptReserves } from './describeKeptReserves.ts';
import { describeTask, listNames } from './describeTask.ts';
import { findContradicted } from './findContradicted.ts';
import { findMisnamed, type Misnamed } from './findMisnamed.ts';
import { endpointTaskOf, listTasks, POP_TASK, type Task } from './listTasks.ts';
import { traceSource } from './traceSource.ts';

/** A task with the findings that it resolves. `placesOf` returns their rows, `findingId` their ids. */
export interface TaskGroup extends EngineeringGroup {
  readonly issues: readonly ImportIssue[];
  /** Rows that resolve the findings by getting the ids that other rows use for them. */
  readonly misnamed: readonly Misnamed[];
}

const found = new WeakMap<Survey, readonly TaskGroup[]>();

/**
 * Returns the tasks of an import in the order of work, those that need no action last. Memoized for each state of
 * the import.
 */
export function findGroups(draft: FullImport, language: IssueLanguage): readonly TaskGroup[] {
  const survey = surveyOf(draft, language);
  const groups = found.get(survey) ?? listGroups(survey, draft, language);
  found.set(survey, groups);
  return groups;
}

function listGroups(survey: Survey, draft: FullImport, language: IssueLanguage): TaskGroup[] {
  const cablesAtPop = new Map([...findCablesAtPop(survey, draft).values()].map((own) => [own.cableId, own]));
  const deferrals = findDeferrals(draft.changes);
  const sheets = correctSheets(draft.source.sheets, draft.changes);
  const tasks = listTasks(survey, findMisnamed(sheets, listNamedIds(sheets)));
  const rootOf = findRoots(tasks, cablesAtPop);
  const isContradicted = findContradicted(survey);
  const followers = groupBy(tasks, rootOf);
  const groups = tasks.map((task): TaskGroup => {
    const { id, type, issues, subject, misnamed } = task;
    const isDoubtful = issues.some(isContradicted);
    const severity = isDoubtful ? 'BLOCKER' : severityOf(issues);
    const root = rootOf(task);
    const deferred = findDeferral(issues, deferrals);
    const followerCount = (followers.get(id) ?? []).reduce(
      (sum, follower) => sum + follower.issues.length,
      0,
    );
    return {
      ...{ id, type, severity, issues, misnamed, deferred },
      resolutionState: deferred ? 'DEFERRED' : root ? 'BLOCKED_BY_DEPENDENCY' : 'OPEN',
      cascadingIssueCount: issues.length - 1 + followerCount,
      ...describeTask(survey, task, cablesAtPop.get(subject.id), language),
      objectRef: describeObject(survey, task, language),
      affectedConnectionsCount: countAffected(issues),
      relatedObjects: misnamed.length > 0 ? [] : listRelated(survey, task, language),
      dependsOnGroupIds: root ? [root] : [],
      allowedActions: [
        ...(isDoubtful ? [] : listActions(task)),
        ...(severity === 'INFO' ? [] : ['DEFER_GROUP']),
      ],
      ...chooseEditor(survey, task, cablesAtPop),
      childIssues: listChildren(survey, issues),
      sourceTrace: traceSource(survey, issues),
    };
  });
  const isInfo = ({ severity }: TaskGroup) => severity === 'INFO';
  return [
    ...groups.filter((group) => !isInfo(group)),
    ...groups.filter(isInfo),
    ...describeKeptReserves(survey),
  ];
}

/**
 * Describes the objects of a task. The label names all of them; `kind` and `id` identify the one that an editor
 * opens.
 */
function describeObject(survey: Survey, task: Task, language: IssueLanguage): EngineeringGroup['objectRef'] {
  const { kind, id, address } = task.subject;
  const canHaveMany = task.type === 'GENERIC' || task.type === 'CABLE_REVIEW';
  const others = task.issues.flatMap(({ affectedObjects = [] }) => affectedObjects);
  const subjects = [
    ...task.misnamed.map(({ key }) => survey.subject(key)),
    ...(canHaveMany ? task.issues.map((issue) => survey.subjectOf(issue)) : []),
    ...(canHaveMany ? others.map((key) => survey.subject(key)) : []),
  ];
  const labels = subjects.flatMap((subject) => subject?.label ?? []);
  if (new Set(labels).size > 1) return { kind, id, label: listNames(labels) };
  const label = nameSubject(survey, task, language);
  return { kind, id, label, ...(others.length === 0 && { address }) };
}

/** Describes an object without a name by its places or rows. */
function nameSubject(survey: Survey, { subject, issues }: Task, language: IssueLanguage): string {
  const places = issues.flatMap(placesOf);
  if (subject.kind === 'RESERVE') {
    return listNames(issues.map((issue) => survey.placeOf(issue)?.label ?? '—'));
  }
  const isNamed = subject.label !== '' && subject.label !== '—';
  if (isNamed || places.length === 0) return subject.label;
  return writePlace(language, { sheet: places[0]?.sheet ?? '—', rows: places.map(({ row }) => row) });
}

/** A task isn't a blocker if it only needs a confirmation. */
function severityOf(issues: readonly ImportIssue[]): GroupSeverity {
  const severities = issues.map((issue): GroupSeverity => {
    if (!issue.requiresResolutionBeforeApply) return 'INFO';
    // No row mentions these tubes yet, so there is nothing to confirm.
    if (looseTubesOf(issue)) return 'BLOCKER';
    const { actions } = ruleOf(issue);
    const isSettled = actions.includes('CONFIRM_REVIEW_GROUP') || actions.includes('CONFIRM_RESERVES_BULK');
    return isSettled || issue.severity === 'REVIEW_REQUIRED' ? 'REVIEW_REQUIRED' : 'BLOCKER';
  });
  return (
    (['BLOCKER', 'REVIEW_REQUIRED'] as const).find((severity) => severities.includes(severity)) ?? 'INFO'
  );
}

/**
 * Returns the task that has to be resolved first, if any. Positions at the POP depend on a confirmed POP and on a
 * cable that begins there.
 */
function findRoots(
  tasks: readonly Task[],
  cablesAtPop: ReadonlyMap<string, CableAtPop>,
): (task: Task) => string | undefined {
  const ids = new Set(tasks.map(({ id }) => id));
  const popIssues = tasks.find(({ id }) => id === POP_TASK)?.issues ?? [];
  const isPopOpen = popIssues.some(({ code }) => popReviews.includes(code));
  return ({ editor, subject, issues }) => {
    if (editor !== 'EVS_EDITOR' || severityOf(issues) === 'INFO') return undefined;
    if (isPopOpen) return POP_TASK;
    if (cablesAtPop.get(subject.id)?.isPopDefined !== false) return undefined;
    return [endpointTaskOf(subject.id), POP_TASK].find((id) => ids.has(id));
  };
}

const popReviews: readonly string[] = [
  'SOURCE_POP_REVIEW_REQUIRED',
  'POP_REVIEW_RECONFIRM_REQUIRED',
] satisfies IssueCode[];

/** A task is deferred once all its findings are. */
function findDeferral(issues: readonly ImportIssue[], deferrals: ReadonlyMap<string, string>) {
  const reasons = issues.map((issue) => deferrals.get(findingId(issue)));
  const reason = reasons.at(-1);
  return reason === undefined || reasons.includes(undefined) ? undefined : { reason };
}

/** Actions that need the id of a cable or a closure. */
const ofObject: readonly ActionKind[] = ['NORMALIZE_EVS_LOCAL_FIBERS', 'EXCLUDE_HOUSE_DROPS'];

/** Offers only actions that resolve all findings of the task, and whose object is known. */
function listActions({ issues, subject, misnamed }: Task): ActionKind[] {
  if (misnamed.length > 0) return ['CONFIRM_REVIEW_GROUP'];
  const [first = [], ...others] = issues.map((issue) => ruleOf(issue).actions);
  const shared = first.filter((action) => others.every((actions) => actions.includes(action)));
  return subject.kind === 'ROWS' ? shared.filter((action) => !ofObject.includes(action)) : shared;
}

/** Counts the affected rows, each of them once, and the tubes that no row mentions. */
function countAffected(issues: readonly ImportIssue[]): number {
  const tubes = issues.reduce((sum, issue) => sum + (looseTubesOf(issue)?.tubes.length ?? 0), 0);
  return tubes + new Set(issues.flatMap(placesOf).map(idOfRow)).size;
}

/** Offers an editor only if it can open the object. */
function chooseEditor(
  survey: Survey,
  { type, editor, subject, issues }: Task,
  cablesAtPop: ReadonlyMap<string, CableAtPop>,
): Pick<EngineeringGroup, 'allowedEditor' | 'editorTargetId'> {
  if (type === 'HEADER_DETAIL_MISMATCH') {
    const kvz = survey.kvzOf(issues[0]?.objectKey ?? '');
    return { allowedEditor: editor, editorTargetId: survey.idOf(kvz?.incomingCableKey ?? '') };
  }
  const canOpen = {
    POP_EDITOR: true,
    RESERVE_EDITOR: true,
    CABLE_EDITOR: subject.kind === 'CABLE',
    EVS_EDITOR: cablesAtPop.has(subject.id),
    MUFFE_SPLICE_EDITOR: subject.kind === 'MUFFE',
    OBJECT_EDITOR: ['POP', 'SCHACHT', 'MUFFE', 'KVZ', 'CABLE'].includes(subject.kind),
    INFO_ONLY: true,
  }[editor];
  return { allowedEditor: canOpen ? editor : 'INFO_ONLY' };
}

const cableWords = { de: 'Kabel', ru: 'Кабель' } as const;

/** Lists the cables whose tubes the task is about. */
function listRelated(survey: Survey, { issues, subject }: Task, language: IssueLanguage) {
  const cables = new Set(issues.flatMap((issue) => findTubes(survey, issue).cable ?? []));
  return [...cables]
    .map(({ key, cableDesignation }) => {
      return { id: survey.idOf(key), role: cableWords[language], label: cableDesignation };
    })
    .filter(({ id }) => id !== subject.id);
}

/**
 * Lists each finding, and each tube that no row mentions. Empty if there is only one, which the task itself
 * describes.
 */
function listChildren(survey: Survey, issues: readonly ImportIssue[]): EngineeringGroup['childIssues'] {
  const children = issues.flatMap((issue): EngineeringGroup['childIssues'] => {
    const { message, lineage } = issue;
    const objectLabel = survey.subjectOf(issue)?.label ?? lineage?.sheet ?? '';
    const loose = looseTubesOf(issue);
    if (loose === undefined) return [{ objectLabel, message }];
    const messageKey = `projectImport.engineering.childMessages.unallocatedTube${loose.scope === 'POP' ? 'Pop' : 'Muffe'}`;
    const cable = survey.cableOf(loose.cableKey)?.cableDesignation ?? '—';
    const owner = survey.subject(issue.objectKey)?.label ?? '—';
    return loose.tubes.map((tube) => ({
      ...{ objectLabel, message, messageKey },
      messageParams: { cable, tube, owner },
    }));
  });
  return children.length > 1 ? children : [];
}
