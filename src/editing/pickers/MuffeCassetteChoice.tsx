import type { ReactNode } from 'react';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { useTexts } from '../../translations/useTexts.ts';
import '../editing.css';

/** The size of a closure, as the number of cassettes that it can hold. */
export type MuffeCassetteCount = 6 | 12;

const choices = [
  { count: 6, title: 'materials.muffeCassettes.sixTitle', subtitle: 'materials.muffeCassettes.sixSub' },
  {
    count: 12,
    title: 'materials.muffeCassettes.twelveTitle',
    subtitle: 'materials.muffeCassettes.twelveSub',
  },
] as const;

/** Returns null for any other number, which means that no size has been chosen yet. */
export function readMuffeCassetteCount(stored: number | null | undefined): MuffeCassetteCount | null {
  return stored === 6 || stored === 12 ? stored : null;
}

interface Props {
  readonly chosen: MuffeCassetteCount | null;
  /** Whether the last choice is still being saved. */
  readonly disabled: boolean;
  /** Receives null if the user clicks the chosen size again, which clears the choice. */
  readonly onChoose: (count: MuffeCassetteCount | null) => void;
  /** Shown beside the heading, such as a note that the choice is being saved. */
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
