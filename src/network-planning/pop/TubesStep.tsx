import { Archive } from 'lucide-react';
import { useCallback, useId, useState } from 'react';
import { Link } from 'react-router';
import { replaceTubeWord } from '../../core/display/nameTube.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { LostTubes } from '../LostTubes.tsx';
import { isCabinetUnset } from '../splices/muffePlanState.ts';
import { listOpenTubes } from './popCable.ts';
import { changePopDraft, chooseTubes, discardTube, listLostTubes, type PopDraft } from './popDraft.ts';
import type { StepProps } from './StepProps.ts';
import { TubeCells } from './TubeCells.tsx';

/** Step 1: selects the tubes of the cable that are used at this POP. */
export function TubesStep(props: StepProps) {
  const { place, cables, cable, popCable, plan, draft, setDraft, heading } = props;
  const { t } = useTexts();
  const [isAsking, setIsAsking] = useState(false);
  const { tubes, placed, selectable, spare, isStandard } = popCable;
  const needsKvzPlan = isCabinetUnset(cable);
  const { active, confirmAllReserve, takesReserve } = draft;
  const choosable = takesReserve ? new Set([...selectable, ...spare]) : selectable;
  const openTubes = listOpenTubes(popCable);
  const chosen = new Set(active);
  const lost = listLostTubes(active, popCable);
  const activeCount = active.length - lost.length + placed.size;
  // Whether the cabinet has stopped using a selected tube.
  const hasLostUse = active.some((id) => !choosable.has(id) && !placed.has(id));
  const hasNothingToDo = openTubes.length === 0 && active.length === 0;
  const isBlocked = !isStandard || needsKvzPlan || hasLostUse || lost.length > 0 || hasNothingToDo;
  const obstacleId = useId();
  const lostId = useId();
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
  function takeFromReserve() {
    heading.current?.focus();
    setDraft((current) => ({ ...current, takesReserve: true }));
  }

  return (
    <>
      <div className="heading">
        <h3 ref={heading} tabIndex={-1}>
          {replaceTubeWord(t('popCheckbox.active', { count: activeCount, total: tubes.length }), cable)}
        </h3>
        <div className="actions">
          <RunButton disabled={choosable.size === 0} onClick={() => choose([...choosable])}>
            {t('popCheckbox.selectAll')}
          </RunButton>
          <RunButton disabled={active.length === 0} onClick={() => choose([])}>
            {t('popCheckbox.clearAll')}
          </RunButton>
        </div>
      </div>
      <TubeCells cable={cable} popCable={popCable} active={active} choosable={choosable} onToggle={toggle} />
      <LostTubes
        cable={cable}
        hereId={place.popId}
        cables={cables}
        id={lostId}
        tubes={lost}
        onDiscard={(tubeId) => setDraft((current) => discardTube(current, tubeId, plan))}
      />
      {placed.size > 0 && <p className="soft">{t('popCheckbox.protected')}</p>}
      {spare.size > 0 && !takesReserve && (
        <div className="actions">
          <button type="button" onClick={takeFromReserve}>
            <Archive size={20} aria-hidden />
            {t('planningFlow.takeFromReserve', { count: spare.size })}
          </button>
        </div>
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
      {(openTubes.length > 0 || takesReserve) && (
        <>
          {openTubes.length > 0 && (
            <p className="soft">
              {replaceTubeWord(
                t('popCheckbox.reserveOnSave', {
                  count: openTubes.filter(({ id }) => !chosen.has(id)).length,
                }),
                cable,
              )}
            </p>
          )}
          <div className="actions">
            <button
              type="button"
              className={isBlocked ? undefined : 'primary'}
              disabled={isBlocked}
              aria-describedby={isBlocked ? `${lostId} ${obstacleId}` : undefined}
              onClick={() => (activeCount === 0 && !confirmAllReserve ? setIsAsking(true) : goOn())}
            >
              {t('popCheckbox.toEvs')}
            </button>
          </div>
        </>
      )}
      {isAsking && (
        <ConfirmDialog
          title={replaceTubeWord(t('popCheckbox.allReserve', { count: tubes.length }), cable)}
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
