import { Link } from 'react-router';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly projectId: string;
  readonly step: 1 | 2 | 3;
}

const steps = [
  [1, 'planningFlow.steps.objects', 'network-planning/objects'],
  [2, 'planningFlow.steps.cables', 'network-planning/cables'],
  [3, 'planningFlow.steps.splice', 'splice-planning/kvz'],
] as const;

/** Navigation between the steps of planning. Every step can be opened at any time. */
export function PlanningSteps({ projectId, step }: Props) {
  const { t } = useTexts();
  return (
    <nav className="planning-steps" aria-label={t('planningFlow.title')}>
      {steps.map(([number, name, path]) => (
        <Link
          key={number}
          to={`/projects/${projectId}/${path}`}
          aria-current={number === step ? 'step' : undefined}
        >
          <span className="step-number">{number}</span>
          {t(name)}
        </Link>
      ))}
    </nav>
  );
}
