import { TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import type { TubeColor } from '../../../core/display/cableColors.ts';
import { shortenUuid } from '../../../core/display/shortenUuid.ts';
import type { FindWayBack } from '../../object/useTakeBack.ts';
import { describeBlock } from './describeBlock.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

/** What every drawing of a splice can do with it. */
export interface SpliceControls {
  readonly isBusy: boolean;
  readonly isReadOnly: boolean;
  /**
   * Settles when everything shows that the splice is stored, or has failed; `showStored` comes before. Stays the same
   * function, like the next ones.
   */
  readonly onComplete: (row: SpliceRow, showStored: () => Promise<void>) => Promise<unknown>;
  readonly renderPhotoButton: (row: SpliceRow) => ReactNode;
  readonly findWayBack: FindWayBack;
}

/** A name, of which a record id shows only its ends. */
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

/** Why a splice can't be made yet. */
export function BlockNote({ row }: { readonly row: SpliceRow }) {
  return (
    <p className="splice-block" role="status">
      <TriangleAlert size={16} aria-hidden /> {describeBlock(row)}
    </p>
  );
}
