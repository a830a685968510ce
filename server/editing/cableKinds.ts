/*
 * Describes how cables, their ends and tubes, and bundles and ducts are opened, read and written
 * by the edit dialog. defineKind calls `find` once when an object is opened and hands its result
 * to the other functions, so ends, tubes and ducts are found together with the cable or bundle
 * that their writers need. Each write parses its input with a contract schema and then passes it
 * to a change function. Technical groups also name what depends on the object.
 */
import {
  BundleCorrectionInput,
  BundleUpdateInput,
  MicroductUpdateInput,
} from '../../src/core/contracts/bundles.ts';
import {
  CableCorrectionInput,
  CableEndInput,
  CableNamesInput,
  TubeNameInput,
} from '../../src/core/contracts/cables.ts';
import { changeBundle, correctBundle } from '../changes/changeBundle.ts';
import { nameTube, renameCable } from '../changes/changeCable.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { changeDuct } from '../changes/changeDuct.ts';
import { correctCable } from '../changes/correctCable.ts';
import { found, Refusal } from '../Refusal.ts';
import { findDuct } from '../records/findPlace.ts';
import type { BundleRecord, DuctRecord } from '../records/network.ts';
import { reachedPoints } from '../records/reachedPoints.ts';
import { connectionType } from '../views/muffeView.ts';
import { defineKind } from './EditKind.ts';
import { dependentsOfCable, dependentsOfDucts } from './findDependents.ts';

/** Edit kinds for cables with their ends and tubes, and for the ducts that they lie in. */
export const cableKinds = {
  CableConnection: defineKind({
    find: ({ cables }, id) => cables.get(id),
    read: (cable) => {
      const { version, lineIdentifier, cableDesignation, cableNote, origin } = cable;
      const { rezizCount, fibersPerTube } = cable;
      // `type` and `kvzId` are derived from the cable. `kvzId` is also a field of the technical
      // group, so its current value has to be readable here.
      return {
        version,
        lineIdentifier,
        cableDesignation,
        cableNote,
        origin,
        rezizCount,
        fibersPerTube,
        type: connectionType(cable),
        kvzId: reachedPoints(cable).kvzId,
      };
    },
    metadata: {
      fields: ['cableDesignation', 'cableNote'],
      write: (_, cable, change, input) => renameCable(cable, change, CableNamesInput.parse(input)),
    },
    technical: {
      fields: ['rezizCount', 'fibersPerTube', 'origin', 'cableDesignation', 'cableNote', 'kvzId'],
      // A correction concerns the whole cable, so all its ends count. CableEnd passes just the end
      // being edited.
      findDependents: (project, cable) => dependentsOfCable(project, cable, cable.ends),
      write: (project, cable, change, input) =>
        correctCable(project, cable, change, CableCorrectionInput.parse(input)),
    },
  }),

  CableEnd: defineKind({
    // Ends are stored within their cables, so an id is looked up by going through the cables until
    // one has it.
    find: ({ cables }, id) => {
      for (const cable of cables.values()) {
        const end = cable.ends.find((candidate) => candidate.id === id);
        if (end !== undefined) return { cable, end };
      }
      return undefined;
    },
    read: ({ cable, end }) => {
      const { version, side, microductId, marker, markerIssue, physicalLabelInstalled } = end;
      const place = { connectionId: cable.id, side };
      return { version, ...place, microductId, marker, markerIssue, physicalLabelInstalled };
    },
    metadata: {
      fields: ['marker', 'markerIssue', 'physicalLabelInstalled'],
      write: (project, { cable, end }, change, input) =>
        changeCableEnd(project, cable, end, change, CableEndInput.parse(input)),
    },
    technical: {
      fields: ['microductId', 'marker', 'markerIssue', 'physicalLabelInstalled'],
      findDependents: (project, { cable, end }) => dependentsOfCable(project, cable, [end]),
      write: (project, { cable, end }, change, input) => {
        const fields = CableEndInput.parse(input);
        // A field that wasn't sent arrives with its current value, so an edit of only the marker
        // doesn't count as a move.
        const isMoved = fields.microductId !== end.microductId;
        // The empty list leaves out the ends, so this asks for plans that depend on the cable
        // itself. The check comes before the write, so a refused move changes nothing, while edits
        // that keep the duct go through despite such plans.
        if (isMoved && dependentsOfCable(project, cable, []).plans.length > 0) {
          throw new Refusal(409, 'END_BINDING_IN_USE');
        }
        changeCableEnd(project, cable, end, change, fields);
      },
    },
  }),

  CableTube: defineKind({
    find: ({ tubes, cables }, id) => {
      const tube = tubes.get(id);
      // An unknown id gives undefined, which defineKind reports as no object.
      return tube && { tube, cable: found(cables.get(tube.cableId)) };
    },
    // The version is the cable's, so renaming a tube is based on the same version as editing its
    // cable.
    read: ({ tube: { number, designation }, cable: { version } }) => ({ version, number, designation }),
    metadata: {
      fields: ['designation'],
      // Tubes have no technical group, so defineKind's default applies, which has no fields and
      // refuses any write.
      write: (project, { tube, cable }, change, input) =>
        nameTube(project, cable, tube, change, TubeNameInput.parse(input)),
    },
  }),

  MicroductBundle: defineKind({
    find: ({ bundles }, id) => bundles.get(id),
    read: ({ version, designation, note, diameter, ducts }) => {
      // `ductCount` is the length of the list, so a bundle with 7 ducts reads as 7.
      return { version, designation, note, diameter, ductCount: ducts.length };
    },
    metadata: {
      fields: ['designation', 'note'],
      write: (_, bundle, change, input) => changeBundle(bundle, change, BundleUpdateInput.parse(input)),
    },
    technical: {
      fields: ['ductCount', 'diameter'],
      // All ducts count here, because a duct without a diameter of its own shows the bundle's.
      findDependents: (project, { ducts }) => dependentsOfDucts(project, ducts),
      write: (_, bundle, change, input) => correctBundle(bundle, change, BundleCorrectionInput.parse(input)),
    },
  }),

  Microduct: defineKind({
    find: (project, id) => findDuct(project, id),
    read: ({ bundle, duct }) => {
      const { version, number, color, note } = duct;
      return { version, number, color, note, ...readMarking(bundle, duct) };
    },
    metadata: {
      fields: ['note'],
      // This group contains only the note, so the current marking is added to complete the input.
      // The input is spread last, so its own values win.
      write: (_, { bundle, duct }, __, input) =>
        changeDuct(bundle, duct, MicroductUpdateInput.parse({ ...readMarking(bundle, duct), ...input })),
    },
    technical: {
      fields: ['recordedColor', 'identifier', 'diameter', 'note'],
      findDependents: (project, { duct }) => dependentsOfDucts(project, [duct]),
      // The technical group lists the marking itself, so the input needs no additions.
      write: (_, { bundle, duct }, __, input) => changeDuct(bundle, duct, MicroductUpdateInput.parse(input)),
    },
  }),
};

function readMarking(bundle: BundleRecord, { recordedColor, identifier, diameter }: DuctRecord) {
  // Only a missing diameter falls back to the bundle's: in a bundle of 10, a duct without one
  // reads as 10, and a duct with 7 stays 7.
  return { recordedColor, identifier, diameter: diameter ?? bundle.diameter };
}
