/*
 * Sums up all confirmed reserves, those at closures and those at the POP, in one resolved task
 * without issues or actions. It returns a list so that a project without confirmed reserves adds
 * no task at all.
 */
import type { Survey } from '../Survey.ts';
import { describeReserves } from './describeReserves.ts';
import { listNames } from './describeTask.ts';
import type { TaskGroup } from './findGroups.ts';

/** Describes the confirmed reserves as a task that needs no action. */
export function describeKeptReserves(survey: Survey): TaskGroup[] {
  const { muffeLocal, popReserves } = describeReserves(survey);
  const kept = [...muffeLocal, ...popReserves];
  if (kept.length === 0) return [];
  // Names are listed once and cut short, whereas the counts cover every reserve: three reserves in
  // one closure give one name and a count of 3.
  const places = listNames(kept.map(({ objectLabel }) => objectLabel));
  return [
    {
      id: 'group:kept-reserves',
      type: 'KEPT_RESERVES',
      severity: 'INFO',
      resolutionState: 'RESOLVED',
      issues: [],
      misnamed: [],
      cascadingIssueCount: 0,
      titleKey: 'projectImport.engineering.groups.confirmedReservesInfoTitle',
      titleParams: { count: kept.length },
      descriptionKey: 'projectImport.engineering.groups.confirmedReservesInfoDesc',
      descriptionParams: { muffe: muffeLocal.length, pop: popReserves.length },
      cause: '',
      objectRef: { kind: 'RESERVE', id: 'kept-reserves', label: places },
      affectedConnectionsCount: kept.length,
      relatedObjects: [],
      dependsOnGroupIds: [],
      allowedActions: [],
      allowedEditor: 'RESERVE_EDITOR',
      childIssues: [],
      sourceTrace: [],
    },
  ];
}
