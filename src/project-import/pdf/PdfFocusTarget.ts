import type { ImportRegion } from '../../core/contracts/importModel.ts';

/** What a step asks the viewer to show. */
export interface PdfFocusTarget {
  /** Counted from 1. */
  readonly page: number;
  /** Without one the whole page is meant. */
  readonly region?: ImportRegion | null;
  readonly label: string;
}

/** Opens the source PDF at a target; absent where there is none to open. */
export type ShowInPdf = (target: PdfFocusTarget) => void;
