import { useCallback, useId, useState } from 'react';
import { Link } from 'react-router';
import { callTubes } from '../../core/display/nameTube.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CableRestart } from './CableRestart.tsx';
import { listOpenTubes } from './popCable.ts';
import { changePopDraft, chooseTubes, type PopDraft } from './popDraft.ts';
import type { StepProps } from './StepProps.ts';
import { TubeCells } from './TubeCells.tsx';

/** Step 1: which tubes of the cable are used at this POP. */
export function TubesStep({ place, cable, popCable, plan, draft, setDraft, heading }: StepProps) {
  const { t } = useTexts();
  const [isAsking, setIsAsking] = useState(false);
  const { tubes, placed, selectable, isStandard, needsKvzPlan } = popCable;
  const { active, confirmAllReserve } = draft;
  const openCount = listOpenTubes(popCable).length;
  const activeCount = active.length + placed.size;
  // Its cabinet has done without a chosen tube since.
  const hasLostUse = active.some((id) => !selectable.has(id));
  const isBlocked = !isStandard || needsKvzPlan || hasLostUse;
  const obstacleId = useId();
  const toggle = useCallback(
    (tubeId: string, isActive: boolean) =>
      setDraft((current) => {
        const others = current.active.filter((id) => id !== tubeId);
        return chooseTubes(current, isActive ? [...others, tubeId] : others, plan);
      }),
    [setDraft, plan],
  );
  const choose = (tubeIds: readonly string[]) => setDraft((current) => chooseTubes(current, tubeIds, plan));
  const goOn = (change: Partial<PopDraft> = {}) =>
    setDraft((current) => changePopDraft(current, { ...change, step: 2 }, plan));

  return (
    <>
      <div className="heading">
        <h3 ref={heading} tabIndex={-1}>
          {callTubes(t('popCheckbox.active', { count: activeCount, total: tubes.length }), cable)}
        </h3>
        <div className="actions">
          <RunButton disabled={selectable.size === 0} onClick={() => choose([...selectable])}>
            {t('popCheckbox.selectAll')}
          </RunButton>
          <RunButton disabled={active.length === 0} onClick={() => choose([])}>
            {t('popCheckbox.clearAll')}
          </RunButton>
        </div>
      </div>
      <TubeCells cable={cable} popCable={popCable} active={active} onToggle={toggle} />
      {placed.size > 0 && <p className="soft">{t('popCheckbox.protected')}</p>}
      {plan && openCount < tubes.length && (
        <CableRestart place={place} cable={cable} popCable={popCable} plan={plan} />
      )}
      {!isStandard && (
        <p id={obstacleId} className="work-warning">
          {t('simplePlanning.nonstandard')}
        </p>
      )}
      {isStandard && needsKvzPlan && (
        <div className="work-warning stack">
          <p id={obstacleId}>{t('planningFlow.errors.KVZ_PLAN_REQUIRED')}</p>
          <Link
            className="button primary"
            to={`/projects/${place.projectId}/splice-planning/kvz/${cable.kvzId}`}
          >
            {t('planningFlow.chooseActive')}
          </Link>
        </div>
      )}
      {hasLostUse && (
        <p id={isStandard && !needsKvzPlan ? obstacleId : undefined} role="alert">
          {t('planningFlow.errors.KVZ_GROUP_RESERVED')}
        </p>
      )}
      {openCount > 0 && (
        <>
          <p className="soft">
            {callTubes(t('popCheckbox.reserveOnSave', { count: openCount - active.length }), cable)}
          </p>
          <div className="actions">
            <button
              type="button"
              className={isBlocked ? undefined : 'primary'}
              disabled={isBlocked}
              aria-describedby={isBlocked ? obstacleId : undefined}
              onClick={() => (activeCount === 0 && !confirmAllReserve ? setIsAsking(true) : goOn())}
            >
              {t('popCheckbox.toEvs')}
            </button>
          </div>
        </>
      )}
      {isAsking && (
        <ConfirmDialog
          title={callTubes(t('popCheckbox.allReserve', { count: tubes.length }), cable)}
          onCancel={() => setIsAsking(false)}
          onConfirm={() => {
            setIsAsking(false);
            goOn({ confirmAllReserve: true });
          }}
        />
      )}
    </>
  );
}
