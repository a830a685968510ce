import { RecordBadge } from '../../offline/ui/RecordBadge.tsx';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import { nameListedWarnings } from './groupWarnings.ts';
import type { ObjectListProps } from './ObjectListProps.ts';
import { RefusedWorkLink } from './RefusedWorkLink.tsx';

interface Props extends Pick<ObjectListProps, 'projectId' | 'attention'> {
  readonly work: ObjectRemainingWork;
}

/** Shows what blocks an object, and the delivery state of the work recorded there. */
export function ObjectWarnings({ work, projectId, attention }: Props) {
  const refused = attention.get(work.object.id);
  const blocking = nameListedWarnings(work.warnings);
  return (
    <>
      {refused && <RefusedWorkLink operation={refused} projectId={projectId} />}
      {blocking.length > 0 && <small className="blocking">{blocking.join(' · ')}</small>}
      <RecordBadge isPending={work.local && !refused} />
    </>
  );
}
