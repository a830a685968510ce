import type { ImportRegion } from '../../core/contracts/importModel.ts';

/** The place in the source PDF that a step asks the viewer to show. */
export interface PdfFocusTarget {
  /** Counted from 1. */
  readonly page: number;
  /** If absent, the whole page is meant. */
  readonly region?: ImportRegion | null;
  readonly label: string;
}

/** Opens the source PDF at a target. Props of this type are undefined if there is no PDF to open. */
export type ShowInPdf = (target: PdfFocusTarget) => void;
