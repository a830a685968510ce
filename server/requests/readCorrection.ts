import type { z } from 'zod';
import type { EditedState } from '../../src/core/contracts/importWorkbook.ts';
import type { SignedInCall } from '../http/request.ts';
import { requireOpen } from '../project-imports/changeImport.ts';
import { hashModel } from '../project-imports/describeSession.ts';
import { type FullImport, isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { Refusal } from '../Refusal.ts';
import { importOf, languageOf } from './importRequests.ts';

/** A request may confirm thousands of rows, or contain as many tubes of one cable. */
export const bulkRules = { adminOnly: true, maxBytes: 4 * 1024 * 1024 } as const;

/** Finds the import that the path names. Refuses if it has no stored workbook. */
export function workbookOf(call: SignedInCall): FullImport {
  const draft = importOf(call);
  if (!isFullImport(draft) || draft.source.kind !== 'EXCEL')
    throw new Refusal(409, 'EXCEL_SOURCE_NOT_STORED');
  return draft;
}

/** Reads a correction of a workbook. Refuses it if the import has changed since the user saw it. */
export function readCorrection<Input extends EditedState>(
  call: SignedInCall,
  contract: z.ZodType<Input>,
): { readonly draft: FullImport; readonly input: Input } {
  const draft = workbookOf(call);
  requireOpen(draft);
  const input = call.read(contract);
  const hash = hashModel(modelOf(draft, languageOf(call)));
  if (input.expectedVersion !== draft.version || input.expectedModelHash !== hash) {
    throw new Refusal(409, 'REVIEW_REVISION_STALE');
  }
  return { draft, input };
}
