/*
 * Holds the start values of the POP splice form, the check of its input and the conversion to a
 * `PopAssignmentInput`. Cable and tube are required, while an empty place or document becomes
 * null.
 */
import { z } from 'zod';
import { note, trimmedText, uuid } from '../../core/contracts/fields.ts';
import type { PopAssignmentInput } from '../../core/contracts/planning.ts';

/** The initial values of the form for a splice at a POP. */
export const startPopAssignment = {
  cableId: '',
  sourceTubeId: '',
  evsId: '',
  cassetteId: '',
  positionId: '',
  note: '',
  documentId: '',
  page: null as number | null,
  reference: '',
};

const choice = z.union([z.literal('').transform(() => null), uuid]);

export const PopAssignmentForm = z.object({
  cableId: uuid,
  sourceTubeId: uuid,
  evsId: choice,
  cassetteId: choice,
  positionId: choice,
  note,
  documentId: choice,
  page: z.number().nullable(),
  reference: trimmedText(0, 1000),
});

/**
 * Leaves out the cable, so the splice names only its tube, and keeps a page only together with a
 * document.
 */
export function toPopAssignment(form: z.infer<typeof PopAssignmentForm>): PopAssignmentInput {
  const { cableId: _, note, documentId, page, reference, ...place } = form;
  return {
    ...place,
    note: note || null,
    source: {
      documentId,
      page: documentId ? page : null,
      reference: reference || null,
      revisionId: null,
    },
  };
}
