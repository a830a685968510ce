import type { KvzIssue } from '../../core/contracts/kvz.ts';
import { nameIssue } from '../../core/display/nameIssue.ts';
import { findOpenIssues } from '../../offline/work/findOpenIssues.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameListedWarnings } from './groupWarnings.ts';
import { useListedWork } from './useListedWork.ts';

interface Props {
  readonly projectId: string;
  readonly objectId: string;
  /** The issues in a cabinet's own record, which is newer than any list. Absent for closures and POPs. */
  readonly issues?: readonly KvzIssue[];
}

/** Shows in the header of an object's page why lists mark the object as needing attention. */
export function ListedWarnings({ projectId, objectId, issues }: Props) {
  const { tFirst } = useTexts();
  const work = useListedWork(projectId, objectId);
  const active = issues?.filter((issue) => issue.active) ?? [];
  const open = (work ? findOpenIssues(active, work) : active).map(({ code }) => nameIssue(code, tFirst));
  const others = work?.warnings.filter(({ label }) => !issues || !label.startsWith('issueCodes.')) ?? [];
  const texts = new Set([...open, ...nameListedWarnings(others)]);
  return [...texts].map((text) => (
    <p key={text} className="issue">
      {text}
    </p>
  ));
}
