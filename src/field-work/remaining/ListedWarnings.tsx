import type { KvzIssue } from '../../core/contracts/kvz.ts';
import { nameIssue } from '../../core/display/nameIssue.ts';
import { findOpenIssues } from '../../offline/work/findOpenIssues.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameListedWarnings } from './groupWarnings.ts';
import { useListedWork } from './useListedWork.ts';

interface Props {
  readonly projectId: string;
  readonly objectId: string;
  /** Of an object whose own record tells them: that one is newer than any list. */
  readonly issues?: readonly KvzIssue[];
}

/** In the head of an object's page, why the lists call for attention there. */
export function ListedWarnings({ projectId, objectId, issues }: Props) {
  const { tFirst } = useTexts();
  const work = useListedWork(projectId, objectId);
  const listed = work && nameListedWarnings(issues ? leaveOutIssues(work) : work);
  const active = issues?.filter((issue) => issue.active) ?? [];
  const open = (work ? findOpenIssues(active, work) : active).map(({ code }) => nameIssue(code, tFirst));
  const texts = new Set([open, listed?.blocking, listed?.missing].flatMap((some) => some ?? []));
  return [...texts].map((text) => (
    <p key={text} className="issue">
      {text}
    </p>
  ));
}

function leaveOutIssues(work: ObjectRemainingWork): ObjectRemainingWork {
  return { ...work, warnings: work.warnings.filter(({ label }) => !label.startsWith('issueCodes.')) };
}
