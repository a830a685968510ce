import type { ReactNode } from 'react';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { useTexts } from '../../translations/useTexts.ts';
import '../editing.css';

/** One of the two sizes that a closure can have, told by how many cassettes it takes. */
export type MuffeCassetteCount = 6 | 12;

const choices = [
  { count: 6, title: 'materials.muffeCassettes.sixTitle', subtitle: 'materials.muffeCassettes.sixSub' },
  {
    count: 12,
    title: 'materials.muffeCassettes.twelveTitle',
    subtitle: 'materials.muffeCassettes.twelveSub',
  },
] as const;

/** Any other number counts as not chosen yet. */
export function readMuffeCassetteCount(stored: number | null | undefined): MuffeCassetteCount | null {
  return stored === 6 || stored === 12 ? stored : null;
}

interface Props {
  readonly chosen: MuffeCassetteCount | null;
  /** While the last choice is on its way. */
  readonly disabled: boolean;
  /** A second tap on the same size takes the choice back. */
  readonly onChoose: (count: MuffeCassetteCount | null) => void;
  /** How far the choice has got. */
  readonly state?: ReactNode;
}

export function MuffeCassetteChoice({ chosen, disabled, onChoose, state }: Props) {
  const { t } = useTexts();
  return (
    <fieldset className="cassette-choice">
      <legend>
        {t('materials.muffeCassettes.heading')}
        {state}
      </legend>
      {chosen === null && <small>{t('materials.muffeCassettes.requiredHint')}</small>}
      {choices.map(({ count, title, subtitle }) => (
        <label key={count} className="check">
          <input
            type="checkbox"
            checked={count === chosen}
            onChange={() => onChoose(count === chosen ? null : count)}
            {...ariaDisabledWhile(disabled)}
          />
          <span>
            {t(title)}
            <small>{t(subtitle)}</small>
          </span>
        </label>
      ))}
    </fieldset>
  );
}
