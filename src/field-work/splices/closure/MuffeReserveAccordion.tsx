import { memo } from 'react';
import { FIBERS_PER_TUBE } from '../../../core/contracts/cables.ts';
import { ColorDot } from '../../../core/ui/ColorDot.tsx';
import { ColoredName } from '../../../core/ui/ColoredName.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { MuffeSpliceModel, ReserveGroup } from './MuffeSpliceModel.ts';
import { rezizRangeLabel } from './rezizRangeLabel.ts';
import { ShortName } from './SpliceParts.tsx';
import { writeTube } from './spliceWords.ts';

interface Props extends Pick<MuffeSpliceModel, 'reserves' | 'muffeLabel'> {
  readonly isOpen: boolean;
  readonly onToggle: (isOpen: boolean) => void;
}

/** The tubes that the plan keeps in reserve in this closure. */
export const MuffeReserveAccordion = memo(function MuffeReserveAccordion(props: Props) {
  const { reserves, muffeLabel, isOpen, onToggle } = props;
  const { t } = useTexts();
  if (reserves.length === 0) return null;
  const count = reserves.reduce((sum, { numbers }) => sum + numbers.length, 0);
  return (
    <details
      id="muffe-local-reserves"
      className="panel fold"
      open={isOpen}
      onToggle={({ currentTarget }) => onToggle(currentTarget.open)}
    >
      <summary>
        {t('muffeSplice.reservesHeading', { count })} <span className="badge">RESERVE</span>
        <small>{t(isOpen ? 'muffePlan.hideReserve' : 'muffePlan.showReserve')}</small>
      </summary>
      <p className="soft">{t('muffePlan.localReserveNote', { muffe: muffeLabel })}</p>
      <ul className="rows">
        {reserves.map((group) => (
          <ReserveLine key={group.connectionId} group={group} />
        ))}
      </ul>
    </details>
  );
});

function ReserveLine({ group }: { readonly group: ReserveGroup }) {
  const { t } = useTexts();
  const { cable, cableLabel, numbers, prefix } = group;
  // The plan doesn't contain the number of fibres in a reserved tube, so the usual number is assumed.
  const hasRanges = (cable?.rezizCount ?? 0) >= FIBERS_PER_TUBE;
  return (
    <li className="reserve-line">
      <p>
        <ColoredName mark={<ColorDot color={cable?.color?.code} />}>
          <b>
            <ShortName text={cableLabel} />
          </b>
        </ColoredName>{' '}
        {cable?.color && <small>{t(`reziz.colors.${cable.color.code}`)}</small>}
      </p>
      <ul className="tubes">
        {numbers.map((number) => (
          <li key={number} className="badge">
            {writeTube(prefix, number)}
            {hasRanges && <small>{rezizRangeLabel(number, FIBERS_PER_TUBE)}</small>}
          </li>
        ))}
      </ul>
    </li>
  );
}
