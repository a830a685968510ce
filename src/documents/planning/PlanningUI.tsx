import { useTexts } from '../../translations/useTexts.ts';
import { OfficePlanning } from './OfficePlanning.tsx';
import './planning.css';
import { TaskList } from './TaskList.tsx';

interface Props {
  readonly projectId: string;
  /** Everybody else only makes the splices. */
  readonly admin: boolean;
}

/** The splices that are to be made; for administrators also the way there from an applied import. */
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
