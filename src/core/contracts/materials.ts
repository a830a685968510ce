import { z } from 'zod';
import { flagOrFalse, listOrEmpty, shownName, stringOrEmpty } from './answerFields.ts';
import { DrumStatus } from './enumerations.ts';
import { lineText, text, uuid, Version } from './fields.ts';
import { PackageDrum } from './offlinePackage.ts';

/** The fibre counts that the form for a new drum offers. */
export const DRUM_REZIZ_COUNTS = [4, 6, 12, 24, 48, 72, 96, 144, 288, 576] as const;

/** A section of cable that was laid from a drum. */
export const DrumUsage = z.object({
  projectId: uuid,
  projectName: shownName,
  cableId: uuid,
  cableName: stringOrEmpty,
  markerA: z.number().nullable(),
  markerB: z.number().nullable(),
  meters: z.number(),
  /** Whether the cable belongs to the project that the stock was requested for. */
  inFilteredProject: flagOrFalse,
});
export type DrumUsage = z.infer<typeof DrumUsage>;

export const CableDrum = PackageDrum.extend({
  version: Version,
  initialMeters: z.number(),
  usedMeters: z.number(),
  isLowStock: z.boolean(),
  isOverdrawn: z.boolean(),
  supplier: z.string().nullable(),
  note: z.string().nullable(),
  usages: listOrEmpty(DrumUsage),
});
export type CableDrum = z.infer<typeof CableDrum>;

/** The total stock of all drums with the same fibre count. */
export const RezizCountStock = z.object({
  rezizCount: z.number(),
  remainingMeters: z.number(),
  activeDrumCount: z.number(),
  usedMeters: z.number(),
});
export type RezizCountStock = z.infer<typeof RezizCountStock>;

export const ProjectCassetteUsage = z.object({
  projectId: uuid,
  projectName: shownName,
  kvzCassettes: z.number(),
  muffeCassettes: z.number(),
  totalProjectCassettes: z.number(),
});
export type ProjectCassetteUsage = z.infer<typeof ProjectCassetteUsage>;

export const CassetteReceipt = z.object({
  id: uuid,
  quantity: z.number(),
  note: z.string().nullable(),
  createdAt: z.string(),
  createdBy: z.object({ id: uuid.optional(), name: z.string() }).nullable(),
});
export type CassetteReceipt = z.infer<typeof CassetteReceipt>;

export const CassetteStock = z.object({
  totalReceived: z.number(),
  usedInKvz: z.number(),
  usedInMuffen: z.number(),
  remainingCassettes: z.number(),
  isOverdrawn: z.boolean(),
  usageByProject: listOrEmpty(ProjectCassetteUsage),
  receipts: listOrEmpty(CassetteReceipt),
});
export type CassetteStock = z.infer<typeof CassetteStock>;

/** The company's stock for all projects. */
export const MaterialsSummary = z.object({
  drums: z.array(CableDrum),
  byRezizCount: z.array(RezizCountStock),
  cassettes: CassetteStock,
});
export type MaterialsSummary = z.infer<typeof MaterialsSummary>;

export const DrumInput = z.strictObject({
  drumNumber: lineText(1, 120),
  rezizCount: z.int().min(1),
  initialMeters: z.int().min(1).max(1_000_000),
  supplier: lineText(0, 200).nullable(),
  note: text(0, 1000).nullable(),
});
export type DrumInput = z.infer<typeof DrumInput>;

export const DrumStatusInput = z.strictObject({ version: Version, status: DrumStatus });
export type DrumStatusInput = z.infer<typeof DrumStatusInput>;

export const ReceiptInput = z.strictObject({
  quantity: z.int().min(1).max(100_000),
  note: text(0, 1000).nullable(),
});
export type ReceiptInput = z.infer<typeof ReceiptInput>;
