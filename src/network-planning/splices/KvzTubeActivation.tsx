import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useCallback, useContext, useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { refreshQueryFamilies } from '../../core/api/refreshQueries.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { FIBERS_PER_TUBE } from '../../core/contracts/cables.ts';
import type { KvzPlanInput, PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { DraftStoreContext } from '../../editing/forms/DraftStoreContext.ts';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useMarkDraftDirty } from '../../editing/forms/useMarkDraftDirty.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { planningCablesQuery } from '../../splice-plans/planningCablesQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { namePlanningCable } from '../namePlanningCable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { findUsedTubes, type UsedTube } from './findUsedTubes.ts';
import { applyChanges, changeTubes, dropSaved, hasEffect, type TubeChanges } from './tubeChanges.ts';

interface Props {
  readonly projectId: string;
  /** Undefined if the cabinet has no cable, or if the user hasn't selected one of several. */
  readonly cable: PlanningCable | undefined;
  /** Id of the cabinet or closure that is being planned. The cable is named after its other end. */
  readonly hereId: string;
  /** All cables that end at this cabinet or closure. */
  readonly cables: readonly PlanningCable[];
  /** Called after a save, once the data on the screen has been refreshed. */
  readonly onDone?: () => void;
}

const stateTexts = {
  draft: 'reziz.planStatuses.DRAFT',
  planned: 'planningFlow.assigned',
  done: 'network.spliced',
  unclear: 'planningFlow.spliceUnclear',
} as const;

/**
 * Selects the tubes of a cable that its cabinet uses. While the selection isn't saved, no other `cable` replaces this
 * one. If a colleague moves it to another cabinet, it stays on the screen until the user discards the selection.
 */
export function KvzTubeActivation(props: Props) {
  const { t } = useTexts();
  const { projectId, hereId, cables } = props;
  const drafts = useContext(DraftStoreContext);
  const [last, setLast] = useState(props.cable);
  const lastKey = last && tubesKey(projectId, last);
  const isBegun = lastKey !== undefined && drafts?.dirty.get(lastKey) === true;
  const present = cables.find((cable) => tubesKey(projectId, cable) === lastKey);
  const cable = isBegun ? (present ?? last) : props.cable;
  if (cable !== last) setLast(cable);
  if (!cable) return null;
  return (
    <section className="panel stack">
      <h3>
        <ColoredName mark={<CableColorDot color={cable.cableColor} />}>
          {namePlanningCable(cable, hereId, cables)}
        </ColoredName>
      </h3>
      {cable.fibersPerTube === FIBERS_PER_TUBE ? (
        <KvzTubeChoice
          key={tubesKey(projectId, cable)}
          {...props}
          cable={cable}
          isMoved={isBegun && !present}
          onDiscard={() => setLast(undefined)}
        />
      ) : (
        <p>{t('simplePlanning.nonstandard')}</p>
      )}
    </section>
  );
}

/** Contains the cabinet's id, so that a selection isn't applied at another cabinet to which the cable was moved. */
function tubesKey(projectId: string, { id, kvzId }: PlanningCable): string {
  return `kvz-bundles:${projectId}${id}${kvzId}`;
}

interface ChoiceProps extends Pick<Props, 'projectId' | 'onDone'> {
  readonly cable: PlanningCable;
  /** Whether the cable no longer ends here, so that the selection can't be saved. */
  readonly isMoved: boolean;
  readonly onDiscard: () => void;
}

function KvzTubeChoice({ projectId, cable, isMoved, onDiscard, onDone }: ChoiceProps) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const key = tubesKey(projectId, cable);
  const [changes, setChanges, , discard] = useDraftState<TubeChanges>(key, () => new Map());
  const isUnsaved = hasEffect(cable, changes);
  const release = useMarkDraftDirty(key, isUnsaved);
  const isLost = useRef(isMoved);
  isLost.current = isMoved;
  // No other page shows what was selected at the former cabinet, so leaving this one discards it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: must only run when the screen is closed
  useEffect(() => {
    return () => {
      if (isLost.current) forgetAll();
    };
  }, []);
  const saving = useFibreWrite();

  const numbers = Array.from({ length: cable.tubeCount ?? 0 }, (_, index) => index + 1);
  const activeGroups = applyChanges(cable, changes);
  const toggle = useCallback(
    (id: string, isActive: boolean) => setChanges((current) => changeTubes(current, [Number(id)], isActive)),
    [setChanges],
  );

  const givenUp = cable.kvzActiveGroups.filter((number) => !activeGroups.includes(number));
  const [used, setUsed] = useState<readonly UsedTube[]>([]);
  const search = useMutation({
    mutationFn: (numbers: readonly number[]) => findUsedTubes(cache, { projectId, cable }, numbers),
    onSuccess(found, asked) {
      // The user may have deselected more tubes during the search.
      if (givenUp.some((number) => !asked.includes(number))) search.mutate(givenUp);
      else if (found.length > 0) setUsed(found);
      else save();
    },
  });
  const isBusy = saving.isPending || search.isPending;

  /** Asks for confirmation if deselected tubes have splices, since these would lead nowhere. */
  function saveOrAsk() {
    if (givenUp.length > 0) search.mutate(givenUp);
    else save();
  }

  function save() {
    setUsed([]);
    const path = apiPath`/projects/${projectId}/cables/${cable.id}/kvz-plan`;
    const input = {
      version: cable.kvzPlanVersion,
      cableVersion: cable.version,
      activeGroups: [...activeGroups],
    };
    const outcome = searchAnswer(planningCablesQuery(projectId, cable.kvzId ?? undefined), (cables) => {
      const now = cables.find(({ id }) => id === cable.id);
      return now?.kvzPlanConfigured && isSameChoice(now.kvzActiveGroups, activeGroups) ? now : undefined;
    });
    saving.mutate(serverWrite<KvzPlanInput>('PATCH', path, input, outcome), {
      onStored: () => forget(changes),
      onSuccess: onDone,
    });
  }

  /** Drops the saved changes, but keeps those made during the save. Returns whether none are left. */
  function forget(saved: TubeChanges): boolean {
    let rest = saved;
    setChanges((current) => {
      rest = dropSaved(current, saved);
      return rest;
    });
    if (rest.size === 0) release();
    return rest.size === 0;
  }

  function forgetAll() {
    discard();
    release();
  }

  return (
    <>
      <div className="check-cells">
        {numbers.map((number) => {
          const isActive = activeGroups.includes(number);
          return (
            <CheckCell
              key={number}
              id={String(number)}
              name={nameTube(number, cable)}
              state={isActive ? undefined : t('manualPlanning.states.RESERVE')}
              isChecked={isActive}
              onToggle={toggle}
            />
          );
        })}
      </div>
      <p className="soft">{t('planningFlow.kvzHint')}</p>
      {isBusy && <SavingNote />}
      {!isMoved && saving.error && (
        <>
          <PlanningErrorBanner
            error={saving.error}
            refresh={() => void refreshQueryFamilies(cache, ['reziz']).then(saving.reset)}
          />
          <Link to={`/projects/${projectId}/network-planning/advanced`}>{t('planningFlow.revision')}</Link>
        </>
      )}
      {saving.isSuccess && !isUnsaved && (
        <p role="status" className="done-note">
          {t('planningFlow.saved')}
        </p>
      )}
      {isMoved ? (
        <>
          <p role="alert">{t('planningFlow.missingCable')}</p>
          <div className="actions">
            <button ref={focusParentOnUnmount} type="button" onClick={onDiscard}>
              {t('planningFlow.discardLocal')}
            </button>
          </div>
        </>
      ) : (
        <div className="actions">
          <button type="button" onClick={() => setChanges((current) => changeTubes(current, numbers, true))}>
            {t('planningFlow.allActive')}
          </button>
          <RunButton className="primary" isRunning={isBusy} onClick={saveOrAsk}>
            {t('save')}
          </RunButton>
        </div>
      )}
      {used.length > 0 && (
        <ConfirmDialog title={t('planningFlow.giveUp')} onConfirm={save} onCancel={() => setUsed([])}>
          <p>{t('planningFlow.givenUp')}</p>
          <ul className="rows">
            {used.map(({ number, place, state }) => (
              <li key={`${number} ${place}`}>
                <b>{nameTube(number, cable)}</b>
                {[place, t(stateTexts[state])].filter(Boolean).join(' · ')}
              </li>
            ))}
          </ul>
        </ConfirmDialog>
      )}
    </>
  );
}

function isSameChoice(now: readonly number[], sent: readonly number[]): boolean {
  return now.length === sent.length && sent.every((number) => now.includes(number));
}
