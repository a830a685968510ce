import { z } from 'zod';
import { anyCode, stringOrEmpty } from './answerFields.ts';
import { listOf, trimmedText, uuid, Version } from './fields.ts';
import { ObjectReference } from './history.ts';

export const ERROR_REPORT_STATUSES = ['OPEN', 'REVIEWING', 'DONE', 'REJECTED'] as const;
export const ErrorReportStatus = z.enum(ERROR_REPORT_STATUSES);
export type ErrorReportStatus = z.infer<typeof ErrorReportStatus>;

/** A user's report that a value of an object is wrong. */
export const ErrorReport = z.object({
  id: uuid,
  version: Version,
  status: anyCode<ErrorReportStatus>(),
  statusNote: z.string().nullish(),
  entityType: z.string(),
  object: ObjectReference,
  authorName: z.string(),
  createdAt: z.string(),
  changes: z.object({
    field: stringOrEmpty,
    incorrect: stringOrEmpty,
    suggested: stringOrEmpty,
    comment: stringOrEmpty,
  }),
});
export type ErrorReport = z.infer<typeof ErrorReport>;

/** `open` is the number of reports in the whole project that nobody has reviewed yet. */
export const ErrorReportPage = listOf(ErrorReport).extend({ open: z.number() });
export type ErrorReportPage = z.infer<typeof ErrorReportPage>;

export const ErrorReportUpdateInput = z
  .strictObject({ version: Version, status: ErrorReportStatus, note: trimmedText(0, 4000) })
  .refine(({ status, note }) => status === 'OPEN' || status === 'REVIEWING' || note.length >= 3);
export type ErrorReportUpdateInput = z.infer<typeof ErrorReportUpdateInput>;
