import { formatMetres } from '../../core/display/formatMetres.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { CommittedSelect } from '../../core/ui/CommittedSelect.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { type OfferedDrum, sortCableDrums } from './sortCableDrums.ts';

interface Props {
  readonly drums: readonly OfferedDrum[];
  /** Of the cable; drums with as many are starred. */
  readonly rezizCount: number | null;
  readonly currentDrumId: string | null;
  /** Names it where the stock doesn't. */
  readonly currentDrum?: Pick<OfferedDrum, 'id' | 'drumNumber' | 'rezizCount'> | null | undefined;
  /** Empty for no drum. */
  readonly value: string;
  readonly onChange: (drumId: string) => void;
  readonly disabled?: boolean;
  readonly testId?: string;
}

/** From which drum a cable was laid. */
export function CableDrumSelect(props: Props) {
  const { drums, rezizCount, currentDrumId, currentDrum, value, onChange, disabled, testId } = props;
  const { t } = useTexts();
  const offered = sortCableDrums(drums, rezizCount);
  // An empty or returned drum stays in sight, else the list would show that there is none.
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
