import { TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import { useRetainedIds } from '../../core/ui/useRetainedIds.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { isSameSplice, nameSplice } from '../../offline/queue/findSplice.ts';
import { queuedOperationPath } from '../../offline/queue/queuedOperationPath.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { findRefusedSplices } from '../object/findRefusedWork.ts';
import type { ObjectWork } from '../object/ObjectWork.ts';

const MOST_NAMES = 3;

/** Names the splices that the server refused. They count as not done, although the crew has made them. */
export function RefusedSplices({ work }: { readonly work: ObjectWork }) {
  const { t } = useTexts();
  const all = findRefusedSplices(work);
  const retainedIds = useRetainedIds(
    listOpen(all, work).map(({ wire }) => wire.operationId),
    work.object.id,
  );
  const refused = all.filter(({ wire }) => retainedIds.has(wire.operationId));
  const [first] = refused;
  if (!first) return null;
  const pairs = [...new Set(refused.map(({ splice }) => splice?.pair))];
  const further = pairs.length - MOST_NAMES;
  return (
    <Link
      to={queuedOperationPath('conflicts', work.stored.project.id, first.wire.operationId)}
      className="refused-work refused-splices"
    >
      <TriangleAlert size={20} aria-hidden />
      <span>
        {t('muffeSplice.refused')}
        {pairs.slice(0, MOST_NAMES).map((pair) => (
          <small key={pair}>{pair}</small>
        ))}
        {further > 0 && <small>+ {further}</small>}
      </span>
    </Link>
  );
}

/** Leaves out splices that are done by now. Compares tubes, since a new plan may contain them under other ids. */
function listOpen(refused: readonly QueuedOperation[], { object, stored, latest }: ObjectWork) {
  if (refused.length === 0) return refused;
  const done = (object.assignments ?? []).filter(
    ({ id, progress }) => progress.completed || latest('SPLICE_COMPLETE', id),
  );
  const made = done.map((assignment) => nameSplice(assignment, object.id, stored.cables));
  return refused.filter(({ splice }) => !splice || !made.some((other) => isSameSplice(splice, other)));
}
