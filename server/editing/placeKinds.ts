/*
 * Describes for each kind of place how a record is found, read as a row and written. The row is
 * what edits are compared with, and it fills in the fields that a request omits. Metadata takes
 * effect at once, whereas a technical field first goes through findRevision, which decides whether
 * the change must wait in a draft of a plan. Each write parses the completed input with its schema
 * before the change function sees it.
 */
import { z } from 'zod';
import { uuid, Version } from '../../src/core/contracts/fields.ts';
import { KvzUpdateInput } from '../../src/core/contracts/kvz.ts';
import { MuffeRenameInput } from '../../src/core/contracts/muffe.ts';
import { EvsUpdateInput, PopUpdateInput } from '../../src/core/contracts/pops.ts';
import { ProjectUpdateInput } from '../../src/core/contracts/projects.ts';
import { SchachtUpdateInput } from '../../src/core/contracts/schacht.ts';
import { changeEvs, checkEvsNumber } from '../changes/changeEvs.ts';
import { changeKvzPlace } from '../changes/changeKvz.ts';
import { checkMove, moveMuffe, renameMuffe } from '../changes/changeMuffe.ts';
import { changePop } from '../changes/changePop.ts';
import { changeProject } from '../changes/changeProject.ts';
import { changeSchacht } from '../changes/changeSchacht.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { projectView } from '../views/projectView.ts';
import { compareRecords } from './compareRecords.ts';
import { defineKind } from './EditKind.ts';
import { currentPlans, dependentsInPlans } from './findDependents.ts';

/**
 * The strict schema refuses any other field in a correction, because the requested changes reach
 * it unfiltered.
 */
const MuffeMoveInput = z.strictObject({ version: Version, schachtId: uuid });

const placeFields = ['number', 'address', 'latitude', 'longitude'];

/** Edit kinds for the project and its KVz, Schächte, Muffen, POPs and EVS. */
export const placeKinds = {
  Project: defineKind({
    // The project is its own record here, so a reference with another project's id finds nothing.
    find: (project, id) => (project.id === id ? project : undefined),
    read: (project) => projectView(project),
    metadata: {
      fields: ['name', 'locality', 'description', 'status'],
      write: (project, _, change, input) => changeProject(project, change, ProjectUpdateInput.parse(input)),
    },
  }),

  Kvz: defineKind({
    find: ({ kvz }, id) => kvz.get(id),
    read: ({ version, number, address, latitude, longitude, note }) => {
      return { version, number, address, latitude, longitude, note };
    },
    metadata: {
      fields: placeFields,
      write: (project, kvz, change, input) =>
        changeKvzPlace(project, kvz, change, KvzUpdateInput.parse(input)),
    },
  }),

  Schacht: defineKind({
    find: ({ schachts }, id) => schachts.get(id),
    read: ({ version, number, address, latitude, longitude, note }) => {
      return { version, number, address, latitude, longitude, note };
    },
    metadata: {
      fields: [...placeFields, 'note'],
      write: (project, schacht, change, input) =>
        changeSchacht(project, schacht, change, SchachtUpdateInput.parse(input)),
    },
  }),

  Muffe: defineKind({
    find: ({ muffen }, id) => muffen.get(id),
    read: ({ version, designation, schachtId }) => ({ version, designation, schachtId }),
    metadata: {
      fields: ['designation'],
      write: (project, muffe, change, input) =>
        renameMuffe(project, muffe, change, MuffeRenameInput.parse(input)),
    },
    technical: {
      fields: ['schachtId'],
      // The plans give only the cables that are spliced. The later keys replace them with the
      // cables at the Muffe, including unspliced ones, and with the cable ends that lie at this
      // Muffe.
      findDependents: (project, { id }) => ({
        ...dependentsInPlans(project, currentPlans(project, id)),
        cables: cablesAt(project, id),
        ends: cablesAt(project, id).flatMap(({ ends }) => ends.filter(({ point }) => point.id === id)),
      }),
      findRevision: (project, muffe, input) => {
        // Parsing comes first, so invalid input is refused even where no plan exists.
        const { schachtId } = MuffeMoveInput.parse(input);
        const plan = findActivePlan(project, muffe.id);
        // Without an active plan, or with an unchanged Schacht, the correction is applied
        // immediately through `write`.
        if (plan === undefined || schachtId === muffe.schachtId) return undefined;
        // moveMuffe doesn't run when a draft is created, so the move is checked here. An
        // impossible move is then refused now and not only at approval.
        checkMove(project, muffe, schachtId);
        // The Muffe keeps its Schacht for now. Moving it from A to B records `before` as A and
        // `changes` as B.
        return {
          plan,
          correction: {
            kind: 'Muffe',
            objectId: muffe.id,
            changes: { schachtId },
            before: { schachtId: muffe.schachtId },
          },
        };
      },
      write: (project, muffe, change, input) =>
        moveMuffe(project, muffe, change, MuffeMoveInput.parse(input)),
    },
  }),

  Pop: defineKind({
    find: ({ pops }, id) => pops.get(id),
    read: ({ version, designation, address, note }) => ({ version, designation, address, note }),
    metadata: {
      fields: ['designation', 'address', 'note'],
      write: (project, pop, change, input) => changePop(project, pop, change, PopUpdateInput.parse(input)),
    },
  }),

  Evs: defineKind({
    find: ({ evs }, id) => evs.get(id),
    read: ({ version, number, note, popId }) => ({ version, number, note, popId }),
    metadata: {
      fields: ['note'],
      // The schema also covers the number, which is not a metadata field. Adding the stored number
      // last completes the input and keeps it unchanged.
      write: (project, evs, _, input) =>
        changeEvs(project, evs, EvsUpdateInput.parse({ ...input, number: evs.number })),
    },
    technical: {
      fields: ['number', 'note'],
      // The plans belong to the POP, so they are looked up by `popId`. They are all listed, but
      // only splices in this EVS count.
      findDependents: (project, { id, popId }) =>
        dependentsInPlans(project, currentPlans(project, popId), ({ evsId }) => evsId === id),
      // Only a new number for an EVS that the active plan uses needs a draft. A change of the note
      // alone is applied immediately, although both are technical fields.
      findRevision: (project, evs, input) => {
        const { number, note } = EvsUpdateInput.parse(input);
        const plan = findActivePlan(project, evs.popId);
        const isPlanned = plan?.assignments.some(({ evsId }) => evsId === evs.id);
        if (plan === undefined || !isPlanned || number === evs.number) return undefined;
        // Checked before the draft exists, because changeEvs isn't called on this path.
        checkEvsNumber(project, number, evs);
        // The correction contains only what differs: with a new number and the same note,
        // `changes` and `before` hold just the number.
        const { before, after } = compareRecords({ number: evs.number, note: evs.note }, { number, note });
        return { plan, correction: { kind: 'Evs', objectId: evs.id, changes: after, before } };
      },
      // Through writeCorrection, this is reached only after findRevision has returned undefined.
      write: (project, evs, _, input) => changeEvs(project, evs, EvsUpdateInput.parse(input)),
    },
  }),
};
