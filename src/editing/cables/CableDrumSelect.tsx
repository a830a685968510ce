import { formatMetres } from '../../core/display/formatMetres.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { CommittedSelect } from '../../core/ui/CommittedSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type OfferedDrum, sortCableDrums } from './sortCableDrums.ts';

interface Props {
  readonly drums: readonly OfferedDrum[];
  /** Fibre count of the cable. Drums with the same count are marked with a star. */
  readonly rezizCount: number | null;
  readonly currentDrumId: string | null;
  /** Used for the name of the current drum if `drums` doesn't contain it. */
  readonly currentDrum?: Pick<OfferedDrum, 'id' | 'drumNumber' | 'rezizCount'> | null | undefined;
  /** Empty if no drum is chosen. */
  readonly value: string;
  readonly onChange: (drumId: string) => void;
  readonly disabled?: boolean;
  readonly testId?: string;
}

/** Selects the drum that a cable was laid from. */
export function CableDrumSelect(props: Props) {
  const { drums, rezizCount, currentDrumId, currentDrum, value, onChange, disabled, testId } = props;
  const { t } = useTexts();
  const offered = sortCableDrums(drums, rezizCount);
  // Also lists the chosen drum if it is empty or returned. Otherwise, the field would look as if none were chosen.
  const kept = [...new Set([currentDrumId, value])].filter(
    (id) => id && !offered.some((drum) => drum.id === id),
  );

  function describe({ drumNumber, rezizCount: count, remainingMeters }: OfferedDrum) {
    return `${drumNumber} · ${count}F (${formatMetres(remainingMeters)})`;
  }

  return (
    <CommittedSelect
      label={t('materials.drumSelectorLabel')}
      value={value}
      disabled={disabled}
      onChange={onChange}
      testId={testId}
    >
      <option value="">{t('materials.noDrumSelected')}</option>
      {kept.map((id) => {
        const drum = drums.find((candidate) => candidate.id === id);
        const ownName = currentDrum?.id === id && `${currentDrum.drumNumber} · ${currentDrum.rezizCount}F`;
        return (
          <option key={id} value={id ?? ''}>
            {drum ? describe(drum) : ownName || shortenUuid(id).primary}
          </option>
        );
      })}
      {offered.map((drum) => (
        <option key={drum.id} value={drum.id}>
          {describe(drum)}
          {drum.rezizCount === rezizCount && ' ★'}
        </option>
      ))}
    </CommittedSelect>
  );
}
