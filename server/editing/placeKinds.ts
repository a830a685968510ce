import { KvzUpdateInput } from '../../src/core/contracts/kvz.ts';
import { MuffeRenameInput } from '../../src/core/contracts/muffe.ts';
import { EvsUpdateInput, PopUpdateInput } from '../../src/core/contracts/pops.ts';
import { ProjectUpdateInput } from '../../src/core/contracts/projects.ts';
import { SchachtUpdateInput } from '../../src/core/contracts/schacht.ts';
import { changeEvs } from '../changes/changeEvs.ts';
import { changeKvzPlace } from '../changes/changeKvz.ts';
import { renameMuffe } from '../changes/changeMuffe.ts';
import { changePop } from '../changes/changePop.ts';
import { changeProject } from '../changes/changeProject.ts';
import { changeSchacht } from '../changes/changeSchacht.ts';
import { projectView } from '../views/projectView.ts';
import { defineKind } from './EditKind.ts';

const placeFields = ['number', 'address', 'latitude', 'longitude'];

/** The project, and what stands in its streets and buildings. */
export const placeKinds = {
  Project: defineKind({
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
      write: (project, evs, _, input) =>
        changeEvs(project, evs, EvsUpdateInput.parse({ ...input, number: evs.number })),
    },
  }),
};
