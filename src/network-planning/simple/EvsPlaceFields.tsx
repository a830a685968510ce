import type { NumberedEvsPosition } from '../../core/contracts/networkPlanning.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

/** A position with the EVS number as typed. */
export interface TypedPlace extends Omit<NumberedEvsPosition, 'evsNumber'> {
  readonly evsNumber: string;
}

interface Props {
  readonly tubeName: string;
  readonly place: TypedPlace | undefined;
  readonly onChange: (place: TypedPlace | undefined) => void;
}

const firstPlace: TypedPlace = { evsNumber: '1', cassetteNumber: 1, code: 'A' };

/** Fields for the position of one tube. If they stay empty, the server chooses the position. */
export function EvsPlaceFields({ tubeName, place, onChange }: Props) {
  const { t } = useTexts();
  const shown = place ?? firstPlace;
  return (
    <details className="fold evs-place">
      <summary>
        {tubeName} · {t('simplePlanning.manualPosition')}
      </summary>
      <div className="fields">
        <TextField
          label={t('pop.evsNumber')}
          type="number"
          inputMode="numeric"
          min={1}
          max={1_000_000}
          step={1}
          required={place !== undefined}
          value={place?.evsNumber ?? ''}
          onChange={({ target }) => onChange({ ...shown, evsNumber: target.value })}
        />
        <label>
          {t('pop.cassette')}
          <select
            value={place?.cassetteNumber ?? ''}
            onChange={({ target }) => onChange({ ...shown, cassetteNumber: Number(target.value) })}
          >
            {!place && <option value="" />}
            {[1, 2, 3].map((number) => (
              <option key={number}>{number}</option>
            ))}
          </select>
        </label>
        <label>
          {t('simplePlanning.side')}
          <select
            value={place?.code ?? ''}
            onChange={({ target }) => onChange({ ...shown, code: target.value === 'B' ? 'B' : 'A' })}
          >
            {!place && <option value="" />}
            <option value="A">A · 1–12</option>
            <option value="B">B · 13–24</option>
          </select>
        </label>
        {place && (
          <button type="button" onClick={() => onChange(undefined)}>
            {t('simplePlanning.automatic')}
          </button>
        )}
      </div>
    </details>
  );
}
