/*
 * Creates a manually planned Muffe and settles which Schacht it belongs to. The Schacht must come
 * first, because the Muffe stores its id, and the comments last, because they refer to the Muffe.
 */
import { isSameLine } from '../../src/core/contracts/isSameLine.ts';
import type { ManualMuffeInput } from '../../src/core/contracts/networkPlanning.ts';
import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { MuffeRecord, SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { addComment } from './addComment.ts';
import { createMuffe } from './createMuffe.ts';
import { createSchacht } from './createSchacht.ts';

/** Creates a Muffe in an existing Schacht, or in a new one. */
export function createPlannedMuffe(
  project: ProjectRecord,
  change: Change,
  { address, designation, note, schachtNote, ...place }: ManualMuffeInput,
): MuffeRecord {
  const existing = findSchacht(project, place);
  const schacht =
    existing ??
    createSchacht(project, change, {
      address,
      number: place.schachtNumber,
      note: schachtNote,
      latitude: null,
      longitude: null,
    });
  // The check of the designation receives the id of the Schacht that was found or just created.
  const muffe = createMuffe(project, change, schacht.id, designation);
  // Notes become comments, since a Muffe has no note and an existing Schacht keeps its own.
  for (const text of [existing && schachtNote, note]) {
    // For a new Schacht the first text is undefined, because createSchacht has already stored that
    // note. Null and empty notes are skipped as well.
    if (text) addComment(project, { kind: 'Muffe', id: muffe.id }, change, { text });
  }
  return muffe;
}

/**
 * An id takes precedence over a number, and an unknown id is refused. An unknown number, or
 * neither of the two, gives undefined and so leads to a new Schacht.
 */
function findSchacht(
  { schachts }: ProjectRecord,
  { schachtId, schachtNumber }: Pick<ManualMuffeInput, 'schachtId' | 'schachtNumber'>,
): SchachtRecord | undefined {
  if (schachtId !== undefined) return found(schachts.get(schachtId));
  if (schachtNumber === undefined) return undefined;
  // Uses the same comparison as checkNameFree, so a number that isn't found here is also free when
  // createSchacht checks it.
  return [...schachts.values()].find(({ number }) => isSameLine(number, schachtNumber));
}
