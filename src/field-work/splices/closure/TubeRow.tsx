import { memo } from 'react';
import { TakeBackLink } from '../../object/TakeBackLink.tsx';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import { rezizRangeLabel } from './rezizRangeLabel.ts';
import { SpliceAction } from './SpliceAction.tsx';
import { BlockNote, type SpliceControls, TubeSwatch } from './SpliceParts.tsx';
import { sourceTubeColor, sourceTubeName, targetTubeColor, targetTubeName } from './spliceWords.ts';

interface Props {
  readonly row: SpliceRow;
  readonly isFocused: boolean;
}

/** The source tube of a splice. */
export const SourceRow = memo(function SourceRow({ row, isFocused }: Props) {
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  return (
    <li data-source={row.id} className={isFocused ? 'tube-row focused' : 'tube-row'}>
      <button type="button" className="tube" data-row={row.id} aria-pressed={isFocused}>
        <TubeSwatch color={sourceTubeColor(row)} />
        <span>
          <b>{sourceTubeName(row)}</b> <small>{range}</small>
        </span>
      </button>
    </li>
  );
});

/** The target tube of a splice, with the splice's actions. */
export const TargetRow = memo(function TargetRow(props: Props & SpliceControls) {
  const { row, isFocused, renderPhotoButton, findWayBack, ...controls } = props;
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  const wayBack = row.state === 'COMPLETED' ? findWayBack(row.id, row.waitingOperationId) : undefined;
  const isBlocked = row.state === 'BLOCKED';
  const look = isBlocked ? 'tube-row blocked' : 'tube-row with-way-back';
  return (
    <li
      id={`muffe-assignment-${row.id}`}
      data-target={row.id}
      className={isFocused ? `${look} focused` : look}
    >
      <button type="button" className="tube" data-row={row.id} aria-pressed={isFocused}>
        <span>
          <span className="name">
            <TubeSwatch color={targetTubeColor(row)} /> <b>{targetTubeName(row)}</b>
          </span>{' '}
          <small>
            <span>
              <TubeSwatch color={sourceTubeColor(row)} /> {range && `${range} ·`}
            </span>{' '}
            <span>{sourceTubeName(row)}</span>
          </small>
        </span>
      </button>
      {renderPhotoButton(row)}
      <SpliceAction row={row} idleKey="muffeSplice.markSpliceShort" {...controls} />
      {isBlocked ? <BlockNote row={row} /> : isFocused && <TakeBackLink to={wayBack} />}
    </li>
  );
});
