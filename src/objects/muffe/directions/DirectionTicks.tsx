import type { MuffeCableWork } from '../../../core/contracts/muffe.ts';
import { softHyphens } from '../../../core/display/softHyphens.ts';
import { ariaDisabledWhile } from '../../../core/ui/ariaDisabledWhile.ts';
import { ErrorAlert } from '../../../core/ui/ErrorAlert.tsx';
import { ChangedByLine } from '../../../editing/ChangedByLine.tsx';
import { SavingNote } from '../../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { type DirectionFlag, useDirectionTicks } from './useDirectionTicks.ts';

interface Props {
  readonly work: MuffeCableWork;
  /** The page of the list that contains the direction. */
  readonly page: number;
  /** The name of the direction. It tells the checkboxes of different directions apart for screen readers. */
  readonly label: string;
}

/**
 * The checkboxes for the progress on this side of a connection. Changing one doesn't rerender the rest of the card.
 */
export function DirectionTicks({ work, page, label }: Props) {
  const { t } = useTexts();
  const ticks = useDirectionTicks(work, page);
  const isPlanned = work.splicingSource === 'PLAN';
  const labels: Readonly<Record<DirectionFlag, string>> = {
    prepared: t('network.prepared'),
    spliced: t(isPlanned ? 'pop.directionPlanReady' : 'network.spliced'),
    cableLabelInstalled: t('cableLabelInstalled'),
  };
  return (
    <fieldset className="ticks" aria-label={label}>
      {(['prepared', 'spliced', 'cableLabelInstalled'] as const).map((flag) => (
        <label
          key={flag}
          className={flag === 'prepared' && !ticks.isTicked(flag) ? 'check open' : 'check'}
          title={flag === 'spliced' && isPlanned ? labels.spliced : undefined}
        >
          <input
            type="checkbox"
            checked={ticks.isTicked(flag)}
            disabled={flag === 'spliced' && isPlanned}
            onChange={({ target }) => ticks.tick(flag, target.checked)}
            {...ariaDisabledWhile(ticks.isBusy)}
          />
          <span>{softHyphens(labels[flag])}</span>
        </label>
      ))}
      {ticks.isBusy && <SavingNote />}
      {/* Belongs to the checkboxes. Beside the cable's length, it would say who has measured the cable. */}
      <div className="changed soft">
        <ChangedByLine person={work.updatedBy} date={work.updatedAt} />
      </div>
      <ErrorAlert error={ticks.error} />
    </fieldset>
  );
}
