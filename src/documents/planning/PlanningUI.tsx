import { useTexts } from '../../translations/useTexts.ts';
import { OfficePlanning } from './OfficePlanning.tsx';
import './planning.css';
import { TaskList } from './TaskList.tsx';

interface Props {
  readonly projectId: string;
  /** Whether to show the planning as well. Other users only see the splices to make. */
  readonly admin: boolean;
}

/** Lists the splices to make. Administrators also plan them here. */
export default function PlanningUI({ projectId, admin }: Props) {
  const { t } = useTexts();
  if (!admin) return <TaskList projectId={projectId} title={t('planning.tasks')} />;
  return (
    <>
      <h2>{t('planning.title')}</h2>
      <OfficePlanning projectId={projectId} />
    </>
  );
}
