import { TriangleAlert } from 'lucide-react';
import { memo } from 'react';
import { CableColorDot } from '../../../splice-plans/CableColorDot.tsx';
import { describeBlock } from './describeBlock.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import { rezizRangeLabel } from './rezizRangeLabel.ts';
import { SpliceAction } from './SpliceAction.tsx';
import { ShortName, type SpliceControls, TubeSwatch } from './SpliceParts.tsx';
import { sourceTubeName, spliceColor, strokeOf, targetTubeName } from './spliceWords.ts';

interface Props extends SpliceControls {
  readonly row: SpliceRow;
  /** Where it leads. */
  readonly destination: string;
}

/** One splice with all that a crew does about it. A tick draws no other card anew. */
export const SpliceCard = memo(function SpliceCard({
  row,
  destination,
  renderPhotoButton,
  ...controls
}: Props) {
  const color = spliceColor(row);
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  return (
    <li id={`muffe-card-${row.id}`} className="splice-line" style={{ borderLeftColor: strokeOf(color) }}>
      <p className="soft" title={`${row.sourceCableLabel} → ${row.targetCableLabel}`}>
        <CableColorDot color={row.sourceCableColor?.code} /> <ShortName text={row.sourceCableLabel} /> →{' '}
        <ShortName text={row.targetCableLabel} />
      </p>
      <p className="pair">
        <TubeSwatch color={color} /> <b>{sourceTubeName(row)}</b> {range && <small>({range})</small>} →{' '}
        <b>{targetTubeName(row)}</b>
        {destination && (
          <>
            {' '}
            · <ShortName text={destination} />
          </>
        )}
      </p>
      {row.state === 'BLOCKED' && row.blockedReason && (
        <p className="splice-block" role="status">
          <TriangleAlert size={16} aria-hidden /> {describeBlock(row)}
        </p>
      )}
      <div className="steps">
        <SpliceAction row={row} idleKey="muffeSplice.markSpliceCard" {...controls} />
        {renderPhotoButton(row)}
      </div>
    </li>
  );
});
