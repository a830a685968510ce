import { TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import { findRefusedSplices } from '../object/findRefusedWork.ts';
import type { ObjectWork } from '../object/ObjectWork.ts';
import { queueEntryPath } from '../queue/queueEntryPath.ts';

const MOST_NAMES = 3;

/** Names the splices that the server didn't take: they are open again, although somebody has made them. */
export function RefusedSplices({ work }: { readonly work: ObjectWork }) {
  const { t } = useTexts();
  const refused = findRefusedSplices(work);
  const [first] = refused;
  if (!first) return null;
  const pairs = [...new Set(refused.map(({ splice }) => splice?.pair))];
  const further = pairs.length - MOST_NAMES;
  return (
    <Link
      to={queueEntryPath('conflicts', work.stored.project.id, first.wire.operationId)}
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
