import { memo } from 'react';
import type { SpliceRow } from './MuffeSpliceModel.ts';
import { rezizRangeLabel } from './rezizRangeLabel.ts';
import { SpliceAction } from './SpliceAction.tsx';
import { type SpliceControls, TubeSwatch } from './SpliceParts.tsx';
import { sourceTubeName, spliceColor, targetTubeName } from './spliceWords.ts';

interface Props {
  readonly row: SpliceRow;
  readonly isFocused: boolean;
}

/** Where a splice begins. */
export const SourceRow = memo(function SourceRow({ row, isFocused }: Props) {
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  return (
    <li data-source={row.id} className={isFocused ? 'tube-row focused' : 'tube-row'}>
      <button type="button" className="tube" data-row={row.id} aria-pressed={isFocused}>
        <TubeSwatch color={spliceColor(row)} />
        <span>
          <b>{sourceTubeName(row)}</b> <small>{range}</small>
        </span>
      </button>
    </li>
  );
});

/** Where a splice ends, and what is done about it. */
export const TargetRow = memo(function TargetRow(props: Props & SpliceControls) {
  const { row, isFocused, renderPhotoButton, ...controls } = props;
  const range = rezizRangeLabel(row.sourceTubeNumber, row.fibers);
  return (
    <li
      id={`muffe-assignment-${row.id}`}
      data-target={row.id}
      className={isFocused ? 'tube-row focused' : 'tube-row'}
    >
      <button type="button" className="tube" data-row={row.id} aria-pressed={isFocused}>
        <span>
          <TubeSwatch color={spliceColor(row)} /> <b>{targetTubeName(row)}</b>{' '}
          <small>
            {range && <span>{range} ·</span>} <span>{sourceTubeName(row)}</span>
          </small>
        </span>
      </button>
      {renderPhotoButton(row)}
      <SpliceAction row={row} idleKey="muffeSplice.markSpliceShort" {...controls} />
    </li>
  );
});
