import { HardDrive, Workflow } from 'lucide-react';
import { Link } from 'react-router';
import type { SpliceTask } from '../../core/contracts/spliceTasks.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { ownerOf } from '../../splice-plans/progress/spliceTasks.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly task: SpliceTask;
}

/** Links to the plan that contains the splice, and to the object in the field work view. */
export function SpliceTaskLinks({ projectId, task }: Props) {
  const { t } = useTexts();
  const { kind, id } = ownerOf(task);
  const planSection = kind === 'Pop' ? 'splice-plan' : 'splice-map';
  return (
    <div className="actions">
      <Link className="button" to={`${objectPath(projectId, kind, id)}/${planSection}`}>
        <Workflow size={20} aria-hidden />
        {t('planning.openPlan')}
      </Link>
      <Link className="button" to={`/offline?project=${projectId}&object=${id}`}>
        <HardDrive size={20} aria-hidden />
        {t('offlineNav.storage')}
      </Link>
    </div>
  );
}
