import { TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import type { TubeColor } from '../../../core/display/cableColors.ts';
import { shortenUuid } from '../../../core/display/shortenUuid.ts';
import type { FindWayBack } from '../../object/useTakeBack.ts';
import { describeBlock } from './describeBlock.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

/** The props that every view of a splice needs for its actions. */
export interface SpliceControls {
  readonly isBusy: boolean;
  readonly isReadOnly: boolean;
  /**
   * Resolves when the whole screen shows the stored splice, or when storing has failed. Calls `showStored` earlier,
   * as soon as the splice is stored. This function and the next two are stable.
   */
  readonly onComplete: (row: SpliceRow, showStored: () => Promise<void>) => Promise<unknown>;
  readonly renderPhotoButton: (row: SpliceRow) => ReactNode;
  readonly findWayBack: FindWayBack;
}

/** Shows a name. A record id is shortened to its start and end. */
export function ShortName({ text }: { readonly text: string }) {
  const { primary, full, isShortened } = shortenUuid(text);
  return <span title={isShortened ? full : undefined}>{primary}</span>;
}

export function TubeSwatch({ color: { style } }: { readonly color: TubeColor }) {
  return (
    <span
      className="tube-swatch"
      style={{ backgroundColor: style.hex, borderColor: style.border }}
      aria-hidden
    />
  );
}

export function BlockNote({ row }: { readonly row: SpliceRow }) {
  return (
    <p className="splice-block" role="status">
      <TriangleAlert size={16} aria-hidden /> {describeBlock(row)}
    </p>
  );
}
