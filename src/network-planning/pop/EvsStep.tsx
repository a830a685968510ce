import { useQuery } from '@tanstack/react-query';
import { useCallback, useId } from 'react';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { EvsOccupancyForm } from '../../splice-plans/ranges/EvsOccupancyForm.tsx';
import { planningEvsQuery } from '../../splice-plans/ranges/planningEvsQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { EvsJump } from './EvsJump.tsx';
import { changePopDraft, chooseEvs, countFreePositions, showMoreEvs } from './popDraft.ts';
import { evsOptionsQuery, unconfirmedEvsQuery } from './popWorkspaceQueries.ts';
import type { ReviewProps } from './StepProps.ts';

/** Step 2: selects the splice units that take the tubes. */
export function EvsStep({ place, plan, draft, setDraft, heading, isReviewing, onReview }: ReviewProps) {
  const { t } = useTexts();
  const { active, evs, evsFrom, evsPageSize } = draft;
  const shortageId = useId();
  const query = useQuery(evsOptionsQuery(place, draft));
  const { data } = query;
  const isOtherWindow = data?.from !== evsFrom || data.pageSize !== evsPageSize;
  const options = data?.options ?? [];
  const unavailable = options.filter(({ state }) => state === 'UNAVAILABLE');
  const unconfirmed = useQuery({ ...unconfirmedEvsQuery(place), enabled: unavailable.length > 0 }).data;
  const capacity = countFreePositions(options, draft);
  const isPlacing = active.length > 0;
  const isShort = capacity < active.length;
  const toggle = useCallback(
    (id: string, isChosen: boolean) =>
      setDraft((current) => {
        const others = current.evs.filter((number) => number !== Number(id));
        return chooseEvs(current, isChosen ? [...others, Number(id)] : others, plan);
      }),
    [setDraft, plan],
  );

  return (
    <>
      <h3 ref={heading} tabIndex={-1} className="read-out">
        {t('popCheckbox.chooseEvs')}
      </h3>
      <p role="status">{t('popCheckbox.evsCapacity', { count: evs.length, capacity })}</p>
      {isPlacing && data && (
        <>
          <EvsJump
            maximum={data.maximumNumber}
            isRunning={isOtherWindow}
            onJump={(window) => setDraft((current) => ({ ...current, ...window }))}
          />
          <p className="soft">
            {t('popCheckbox.window', { from: evsFrom, to: isOtherWindow ? evsFrom : data.to })} ·{' '}
            {t('popCheckbox.pinned')}
          </p>
          <div className="check-cells evs-cells">
            {options.map(({ number, state, freeCount, occupiedCount }) => {
              const isChosen = evs.includes(number);
              const isAvailable = state !== 'UNAVAILABLE';
              const slots = t('popCheckbox.slotCount', { free: freeCount, occupied: occupiedCount });
              const obstacle =
                unconfirmed &&
                t(unconfirmed.has(number) ? 'planning.occupancyUnknown' : 'popCheckbox.evsElsewhere');
              return (
                <CheckCell
                  key={number}
                  id={String(number)}
                  name={`EVS ${number}`}
                  state={
                    isAvailable
                      ? `${t(`popCheckbox.evsStates.${state}`)} · ${slots}`
                      : (obstacle ?? t('popCheckbox.evsStates.UNAVAILABLE'))
                  }
                  isChecked={isChosen}
                  isDisabled={isOtherWindow || !(isChosen || (isAvailable && freeCount > 0))}
                  onToggle={toggle}
                />
              );
            })}
          </div>
          {unavailable
            .filter(({ number }) => unconfirmed?.has(number))
            .map(({ number }) => (
              <div key={number} ref={focusParentOnUnmount}>
                <CollapsibleSection title={t('popCheckbox.reviewEvs', { number })} onDemand>
                  <EvsOccupancyForm
                    projectId={place.projectId}
                    evsQuery={planningEvsQuery(place.projectId, place.popId, number)}
                  />
                </CollapsibleSection>
              </div>
            ))}
          {data.nextFrom && (
            <div className="actions">
              <RunButton
                isRunning={isOtherWindow}
                onClick={() => setDraft((current) => ({ ...current, ...showMoreEvs(current) }))}
              >
                {t('popCheckbox.moreEvs')}
              </RunButton>
            </div>
          )}
        </>
      )}
      {data && isOtherWindow && !query.error && <LoadingState />}
      <QueryState query={query} />
      {data && isShort && (
        <p id={shortageId} {...(evs.length > 0 ? { role: 'alert' } : { className: 'soft' })}>
          {t('popCheckbox.insufficient')}
        </p>
      )}
      <div className="actions">
        <button
          type="button"
          onClick={() => setDraft((current) => changePopDraft(current, { step: 1 }, plan))}
        >
          {t('popCheckbox.back')}
        </button>
        <RunButton
          className="primary"
          isRunning={isReviewing}
          disabled={isShort || isOtherWindow || query.isError}
          aria-describedby={isShort ? shortageId : undefined}
          onClick={() => onReview()}
        >
          {t('popCheckbox.review')}
        </RunButton>
      </div>
    </>
  );
}
