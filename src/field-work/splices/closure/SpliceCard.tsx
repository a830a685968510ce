import { memo } from 'react';
import { ColorDot } from '../../../core/ui/ColorDot.tsx';
import { ColoredName } from '../../../core/ui/ColoredName.tsx';
import { TakeBackLink } from '../../object/TakeBackLink.tsx';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import { rezizRangeLabel } from './rezizRangeLabel.ts';
import { SpliceAction } from './SpliceAction.tsx';
import { BlockNote, ShortName, type SpliceControls, TubeSwatch } from './SpliceParts.tsx';
import { sourceTubeColor, sourceTubeName, strokeOf, targetTubeColor, targetTubeName } from './spliceWords.ts';

interface Props extends SpliceControls {
  readonly row: SpliceRow;
  /** The name of the object or cable that the splice leads to. */
  readonly destination: string;
}

/** One splice with all its actions. Memoized, so that marking a splice rerenders no other card. */
export const SpliceCard = memo(function SpliceCard({
  row,
  destination,
  renderPhotoButton,
  findWayBack,
  ...controls
}: Props) {
  const color = sourceTubeColor(row);
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  return (
    <li id={`muffe-card-${row.id}`} className="splice-line" style={{ borderLeftColor: strokeOf(color) }}>
      <div>
        <TakeBackLink
          to={row.state === 'COMPLETED' ? findWayBack(row.id, row.waitingOperationId) : undefined}
        />
        <p className="soft" title={`${row.sourceCableLabel} → ${row.targetCableLabel}`}>
          <ColoredName mark={<ColorDot color={row.sourceCableColor?.code} />}>
            <ShortName text={row.sourceCableLabel} />
          </ColoredName>{' '}
          <ColoredName
            mark={
              <>
                → <ColorDot color={row.targetCableColor?.code} />
              </>
            }
          >
            <ShortName text={row.targetCableLabel} />
          </ColoredName>
        </p>
      </div>
      <p className="pair">
        <span>
          <TubeSwatch color={color} /> <b>{sourceTubeName(row)}</b> {range && <small>({range})</small>}
        </span>{' '}
        <span>
          → <TubeSwatch color={targetTubeColor(row)} /> <b>{targetTubeName(row)}</b>
          {destination && (
            <>
              {' '}
              · <ShortName text={destination} />
            </>
          )}
        </span>
      </p>
      {row.state === 'BLOCKED' && <BlockNote row={row} />}
      <div className="steps">
        <SpliceAction row={row} idleKey="muffeSplice.markSpliceCard" {...controls} />
        {renderPhotoButton(row)}
      </div>
    </li>
  );
});
