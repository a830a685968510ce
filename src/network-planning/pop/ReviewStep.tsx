import { useQuery } from '@tanstack/react-query';
import { Pencil, X } from 'lucide-react';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { NumberedEvsPosition, PlacementPreview } from '../../core/contracts/networkPlanning.ts';
import { nameTube, replaceTubeWord } from '../../core/display/nameTube.ts';
import { ignoreSecondTap } from '../../core/ui/ignoreSecondTap.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { keyOfSlot } from './popCable.ts';
import { changePopDraft, listOtherSlots } from './popDraft.ts';
import { evsOptionsQuery } from './popWorkspaceQueries.ts';
import type { ReviewProps } from './StepProps.ts';

interface Props extends ReviewProps {
  /** The save button. */
  readonly children: ReactNode;
}

type Placement = PlacementPreview['items'][number];

/** Step 3: shows the position of each tube. The user can move single tubes. */
export function ReviewStep(props: Props) {
  useLayoutEffect(ignoreSecondTap, []);
  const { plan, cable, draft, setDraft, heading, children } = props;
  const { preview } = draft;
  const { t } = useTexts();
  // The row that is being edited. A new preview closes it, and the effect below then focuses the row's button.
  const [edited, setEdited] = useState<{ readonly tubeId: string; readonly in: typeof preview }>();
  const editButton = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (preview) takeLostFocus(editButton.current);
  }, [preview]);
  if (!preview) return null;
  const items = preview.items.toSorted((a, b) => a.group - b.group);
  const editedId = edited?.in === preview ? edited.tubeId : undefined;

  return (
    <>
      <h3 ref={heading} tabIndex={-1} className="read-out">
        {t('popCheckbox.review')}
      </h3>
      <ul className="rows placements">
        {items.map((item) => {
          const { sourceTubeId: tubeId, group } = item;
          const isEdited = tubeId === editedId;
          return (
            <li key={tubeId}>
              <span className="grow">
                <b>{nameTube(group, cable)}</b>
                <small>{nameSlot(item, t('pop.cassette'))}</small>
              </span>
              <button
                type="button"
                aria-expanded={isEdited}
                aria-label={
                  isEdited ? undefined : replaceTubeWord(t('popCheckbox.editRow', { group }), cable)
                }
                onClick={({ currentTarget }) => {
                  editButton.current = currentTarget;
                  setEdited(isEdited ? undefined : { tubeId, in: preview });
                }}
              >
                {isEdited ? <X size={20} aria-hidden /> : <Pencil size={20} aria-hidden />}
                <span>{t(isEdited ? 'popCheckbox.back' : 'planningFlow.changePlacement')}</span>
              </button>
              {isEdited && <SlotSelect {...props} item={item} />}
            </li>
          );
        })}
      </ul>
      <p className="soft">
        {replaceTubeWord(t('popCheckbox.reserveOnSave', { count: preview.reserveTubeIds.length }), cable)}
      </p>
      <div className="actions">
        <button
          type="button"
          onClick={() => setDraft((current) => changePopDraft(current, { step: 2 }, plan))}
        >
          {t('popCheckbox.back')}
        </button>
        {children}
      </div>
    </>
  );
}

function SlotSelect({ place, draft, item, isReviewing, onReview }: Props & { readonly item: Placement }) {
  const { t } = useTexts();
  const query = useQuery(evsOptionsQuery(place, draft));
  const { sourceTubeId } = item;
  const slots = listOtherSlots(query.data?.options ?? [], draft, sourceTubeId);

  function move(key: string) {
    const slot = slots.find((candidate) => keyOfSlot(candidate) === key);
    if (!slot) return;
    const others = draft.overrides.filter((choice) => choice.sourceTubeId !== sourceTubeId);
    onReview([...others, { ...slot, sourceTubeId }]);
  }

  return (
    <div className="slot-select">
      {query.data && (
        <label>
          {t('popCheckbox.position')}
          <select
            value={keyOfSlot(item)}
            disabled={isReviewing}
            onChange={({ target }) => move(target.value)}
          >
            {slots.map((slot) => (
              <option key={keyOfSlot(slot)} value={keyOfSlot(slot)}>
                {nameSlot(slot, t('pop.cassette'))} · {slot.code === 'A' ? '1–12' : '13–24'}
              </option>
            ))}
          </select>
        </label>
      )}
      <QueryState query={query} />
    </div>
  );
}

function nameSlot({ evsNumber, cassetteNumber, code }: NumberedEvsPosition, cassette: string): string {
  return `EVS ${evsNumber} · ${cassette} ${cassetteNumber} / ${code}`;
}
