import { BackLink } from '../editing/BackLink.tsx';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';
import { PlanningSteps } from './PlanningSteps.tsx';

interface Props {
  readonly projectId: string;
  readonly step: 1 | 2 | 3;
  /** Target of the back link, relative to the project's page. Empty for that page itself. */
  readonly back: string;
  readonly title?: TextKey;
}

/** Header of every guided screen, with the steps of planning and the current one. */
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
