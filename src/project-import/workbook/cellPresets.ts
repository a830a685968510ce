import { MICRODUCT_COLORS_DE } from '../shared/microductColors.ts';

/** The usual values of a cell, by the header of its column. */
export const CELL_PRESETS: Readonly<Partial<Record<string, readonly string[]>>> = {
  ReviewStatus: ['CONFIRMED', 'REVIEW_REQUIRED'],
  ReserveStatus: ['ACTIVE', 'RESERVE', 'UNASSIGNED'],
  SpliceType: ['SPLICE', 'TRANSIT', 'RESERVE', 'HOUSE_DROP'],
  PhysicalType: ['POP', 'MFG'],
  MicroductColor: MICRODUCT_COLORS_DE,
};
