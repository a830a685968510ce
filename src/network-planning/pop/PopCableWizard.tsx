import { useMemo, useRef } from 'react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { replaceTubeWord } from '../../core/display/nameTube.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { popWorkspacePath, popWorkspaceQuery } from '../../splice-plans/popWorkspaceQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { GuidedPlanApproval } from '../GuidedPlanApproval.tsx';
import { isPlanEditable } from '../isPlanEditable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { EvsStep } from './EvsStep.tsx';
import { type PopCable, readPopCable } from './popCable.ts';
import { shownStep } from './popDraft.ts';
import type { PopWorkspaceProps } from './popWorkspaceQueries.ts';
import { ReviewStep } from './ReviewStep.tsx';
import { TubeCells } from './TubeCells.tsx';
import { TubesStep } from './TubesStep.tsx';
import { usePopPlacement } from './usePopPlacement.ts';

interface Props extends PopWorkspaceProps {
  readonly cable: PlanningCable;
}

/** Plans a cable at a POP: which tubes are used, which splice units take them, and the position of each tube. */
export function PopCableWizard(props: Props) {
  const { workspace, cable } = props;
  const popCable = useMemo(() => readPopCable(cable, workspace), [cable, workspace]);
  return isPlanEditable(workspace.plan) ? (
    <Steps {...props} popCable={popCable} />
  ) : (
    <TubeCells cable={cable} popCable={popCable} />
  );
}

const stepNames = ['popCheckbox.step1', 'popCheckbox.step2', 'popCheckbox.step3'] as const;

function Steps(props: Props & { readonly popCable: PopCable }) {
  const { place, workspace, refresh, cable, popCable } = props;
  const { t } = useTexts();
  const placement = usePopPlacement(props);
  const { draft, setDraft, hasChoices, isSaving, isReviewing, review } = placement;
  const step = shownStep(draft);
  const heading = useFocusOnChange<HTMLHeadingElement>(step);
  useFocusWhenLost(heading, String(placement.failure));
  const content = useRef<HTMLDivElement>(null);
  useReturningFocus(content, isSaving);
  const { plan, cables } = workspace;
  const parts = { place, cables, cable, popCable, plan, draft, setDraft, heading };

  return (
    <>
      <ol className="wizard-steps">
        {stepNames.map((name, index) => (
          <li key={name} aria-current={index + 1 === step ? 'step' : undefined}>
            {replaceTubeWord(t(name), cable)}
          </li>
        ))}
      </ol>
      <div ref={content} className="pop-step" inert={isSaving} aria-busy={isSaving}>
        {step === 1 && <TubesStep {...parts} />}
        {step === 2 && <EvsStep {...parts} isReviewing={isReviewing} onReview={review} />}
        {step === 3 && (
          <ReviewStep {...parts} isReviewing={isReviewing} onReview={review}>
            <RunButton
              className="primary"
              isRunning={isReviewing}
              disabled={!placement.canSave}
              onClick={placement.savePlan}
            >
              {t('planningFlow.savePlan')}
            </RunButton>
          </ReviewStep>
        )}
      </div>
      {isSaving && <SavingNote />}
      <PlanningErrorBanner error={placement.failure} refresh={() => void placement.goOnWithChoices()} />
      {placement.isSaved && (
        <p role="status" className="done-note">
          {t('planningFlow.saved')}
        </p>
      )}
      {hasChoices && <p className="soft">{t('planningFlow.memoryOnly')}</p>}
      {!hasChoices && !isSaving && (
        <GuidedPlanApproval
          kind="Pop"
          projectId={place.projectId}
          ownerId={place.popId}
          path={popWorkspacePath(place)}
          workspace={workspace}
          query={popWorkspaceQuery(place)}
          refresh={refresh}
        />
      )}
    </>
  );
}
