import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import { locateIssueSource } from './locateIssueSource.ts';
import { readIssueDetails } from './readIssueDetails.ts';
import type { AskedSource } from './rowView.ts';
import type { SheetList } from './sheetNames.ts';

type Task = Pick<EngineeringGroup, 'sourceTrace' | 'cause' | 'descriptionParams' | 'childIssues'>;

/** Returns the rows of a sheet that a task is about. The first one comes with the column of the cell to correct. */
export function locateTask(
  task: Task,
  issues: readonly ImportIssue[],
  sheets: SheetList,
  name: string,
): AskedSource | undefined {
  const source = task.sourceTrace.find((trace) => trace.sheet === name);
  const sheet = sheets.find((known) => known === name);
  if (source === undefined || sheet === undefined) return undefined;
  const { rows, rawValues } = source;
  const texts = [
    task.cause,
    ...Object.values(task.descriptionParams),
    ...task.childIssues.map(({ message }) => message),
  ].join('\n');
  /** Ranks the issues by how well they match the task, since several tasks can be about the same row. */
  const likeness = (issue: ImportIssue) => {
    const [cell] = readIssueDetails(issue).fields;
    const isValueNamed = cell?.value ? rawValues.includes(cell.value) : rawValues.length === 0;
    return (texts.includes(issue.message) ? 2 : 0) + (isValueNamed ? 1 : 0);
  };
  const [found] = issues
    .map((issue) => ({ place: locateIssueSource(issue, sheets), rank: likeness(issue) }))
    .filter(({ place }) => place.sheet === sheet && place.row !== undefined && rows.includes(place.row))
    .sort((a, b) => b.rank - a.rank);
  const first = found?.place.row;
  return {
    sheet,
    rows: first === undefined ? rows : [first, ...rows.filter((row) => row !== first)],
    column: found?.place.column,
  };
}
