/*
 * Lets administrators add Schächte, KVz and Muffen to a project by hand. Each handler reads the
 * body with its contract, hands it to the creating function together with a change, and answers
 * with the view of the new record.
 */
import {
  ManualKvzInput,
  ManualMuffeInput,
  ManualSchachtInput,
} from '../../src/core/contracts/networkPlanning.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createPlannedMuffe } from '../changes/createPlannedMuffe.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { projectRequest, type RequestDefinition } from '../http/request.ts';
import { kvzView } from '../views/kvzView.ts';
import { muffeView, schachtView } from '../views/muffeView.ts';

/**
 * Spread before the input, so these nulls apply unless the input brings its own coordinates. POST
 * /kvz uses the same createKvz but passes its input without them.
 */
const nowhere = { latitude: null, longitude: null };

/** Creating KVz, Schächte and Muffen during network planning. */
export const manualRequests: readonly RequestDefinition[] = [
  projectRequest('POST /manual/schachts', { adminOnly: true }, ({ project, read, change }) =>
    schachtView(project, createSchacht(project, change(), { ...nowhere, ...read(ManualSchachtInput) })),
  ),

  projectRequest('POST /manual/kvz', { adminOnly: true }, ({ store, project, read, change }) =>
    kvzView(store, project, createKvz(project, change(), { ...nowhere, ...read(ManualKvzInput) })),
  ),

  projectRequest('POST /manual/muffen', { adminOnly: true }, ({ store, project, read, change }) =>
    muffeView(store, project, createPlannedMuffe(project, change(), read(ManualMuffeInput))),
  ),
];
