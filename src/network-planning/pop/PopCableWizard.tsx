import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { isServerAway } from '../../core/api/isServerAway.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  PlacementPreview,
  type PlanningCable,
  type PopSaveInput,
} from '../../core/contracts/networkPlanning.ts';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useDraftState } from '../../editing/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/useMarkDraftDirty.ts';
import { useRezizMutation } from '../../editing/useRezizMutation.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { isPlanEditable } from '../isPlanEditable.ts';
import { PlanApproval } from '../PlanApproval.tsx';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { EvsStep } from './EvsStep.tsx';
import { type PopCable, readPopCable } from './popCable.ts';
import {
  makeSaveInput,
  type PopDraft,
  rebasePopDraft,
  reconcilePopDraft,
  restartPopDraft,
  shownStep,
  startPopDraft,
} from './popDraft.ts';
import { type PopWorkspaceProps, popWorkspacePath } from './popWorkspaceQueries.ts';
import { ReviewStep } from './ReviewStep.tsx';
import { TubeCells } from './TubeCells.tsx';
import { TubesStep } from './TubesStep.tsx';

interface Props extends PopWorkspaceProps {
  readonly cable: PlanningCable;
}

/** Plans one cable at a POP: which tubes are used, which splice units take them, and where each goes. */
export function PopCableWizard(props: Props) {
  const { workspace, cable } = props;
  const popCable = useMemo(() => readPopCable(cable, workspace), [cable, workspace]);
  return isPlanEditable(workspace.plan) ? (
    <Steps {...props} popCable={popCable} />
  ) : (
    <TubeCells popCable={popCable} />
  );
}

const stepNames = ['popCheckbox.step1', 'popCheckbox.step2', 'popCheckbox.step3'] as const;

function Steps(props: Props & { readonly popCable: PopCable }) {
  const { place, workspace, refresh, cable, popCable } = props;
  const { projectId, popId } = place;
  const { plan } = workspace;
  const { t } = useTexts();
  const key = `pop-checkbox:${projectId}${popId}${cable.id}`;
  const [kept, setDraft] = useDraftState<PopDraft>(key, () => startPopDraft(popId));
  useLayoutEffect(() => setDraft((current) => reconcilePopDraft(current, popCable)), [setDraft, popCable]);
  const isDirty = kept.planVersion !== undefined;
  useMarkDraftDirty(key, isDirty);

  const preview = useServerWrite('preview');
  const save = useRezizMutation();
  // The saved choices leave the draft while the screen is still being refreshed.
  const [sent, setSent] = useState<PopDraft>();
  const draft = sent ?? kept;
  const step = shownStep(draft);
  const heading = useFocusOnChange<HTMLHeadingElement>(step);
  const content = useRef<HTMLDivElement>(null);
  useReturningFocus(content, save.isPending);
  const failure = save.error ?? preview.error;
  // What was sent without an answer has turned out to be saved.
  const isSettled = !isDirty && isServerAway(failure);

  function write(action: 'preview' | 'save', input: PopDraft) {
    const path = joinPaths(popWorkspacePath(place), apiPath`/${action}`);
    return serverWrite<PopSaveInput>('POST', path, makeSaveInput(input, cable, popCable, plan));
  }

  function review(overrides = kept.overrides) {
    save.reset();
    preview.mutate(write('preview', { ...kept, overrides }), {
      onSuccess(answer) {
        const placed = PlacementPreview.parse(answer);
        // Whatever was changed meanwhile, the server hasn't placed that.
        setDraft((current) =>
          current === kept ? { ...current, step: 3, overrides, preview: placed } : current,
        );
      },
    });
  }

  function savePlan() {
    setSent(kept);
    save.mutate(write('save', kept), {
      onSuccess: () => setDraft(restartPopDraft),
      onSettled: () => setSent(undefined),
    });
  }

  async function goOnWithChoices() {
    const fresh = await refresh();
    if (!fresh) return;
    preview.reset();
    save.reset();
    setDraft((current) => rebasePopDraft(current, fresh.plan));
  }

  const parts = { place, cable, popCable, plan, draft, setDraft, heading };
  return (
    <>
      <ol className="wizard-steps">
        {stepNames.map((name, index) => (
          <li key={name} aria-current={index + 1 === step ? 'step' : undefined}>
            {t(name)}
          </li>
        ))}
      </ol>
      <div ref={content} className="pop-step" inert={save.isPending} aria-busy={save.isPending}>
        {step === 1 && <TubesStep {...parts} />}
        {step === 2 && <EvsStep {...parts} isReviewing={preview.isPending} onReview={review} />}
        {step === 3 && (
          <ReviewStep {...parts} isReviewing={preview.isPending} onReview={review}>
            <button
              type="button"
              className="primary"
              disabled={preview.isPending || preview.error !== null}
              onClick={savePlan}
            >
              {t('planningFlow.savePlan')}
            </button>
          </ReviewStep>
        )}
      </div>
      <PlanningErrorBanner error={isSettled ? null : failure} refresh={() => void goOnWithChoices()} />
      {isDirty && <p className="soft">{t('planningFlow.memoryOnly')}</p>}
      {save.isSuccess && !isDirty && (
        <p role="status" className="done-note">
          {t('planningFlow.saved')}
        </p>
      )}
      {!isDirty && <PlanApproval path={popWorkspacePath(place)} workspace={workspace} refresh={refresh} />}
    </>
  );
}
