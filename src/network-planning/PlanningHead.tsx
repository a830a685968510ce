import { BackLink } from '../editing/BackLink.tsx';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';
import { PlanningSteps } from './PlanningSteps.tsx';

interface Props {
  readonly projectId: string;
  readonly step: 1 | 2 | 3;
  /** Where the way back leads: the project's page, or what stands below it. */
  readonly back: string;
  readonly title?: TextKey;
}

/** Stands above every guided screen: where one is on the way through planning. */
export function PlanningHead({ projectId, step, back, title = 'planningFlow.title' }: Props) {
  const { t } = useTexts();
  return (
    <>
      <div className="planning-head">
        <BackLink
          to={`/projects/${projectId}${back}`}
          label={back === '' ? 'backToProject' : 'screenNav.back'}
        />
        <h1>{t(title)}</h1>
      </div>
      <PlanningSteps projectId={projectId} step={step} />
    </>
  );
}
