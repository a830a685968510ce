import type { SearchedKind } from '../../src/core/contracts/objectSearch.ts';
import { cleanLabel } from '../../src/core/display/cleanLabel.ts';
import german from '../../src/translations/de.json' with { type: 'json' };
import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import type { CableRecord, TubeRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { describePoint } from './describePoint.ts';
import { describeRun } from './describeRun.ts';

export interface ListedObject {
  readonly id: string;
  /** As somebody would say it to a colleague, without record ids. */
  readonly label: string;
  /** What it is part of: the closure's manhole, the duct's bundle, the tube's cable, the cassette's EVS. */
  readonly parentId?: string;
}

/** All objects of a kind that others refer to. */
export function listObjects(project: ProjectRecord, kind: SearchedKind): ListedObject[] {
  return listers[kind](project);
}

const listers: Readonly<Record<SearchedKind, (project: ProjectRecord) => ListedObject[]>> = {
  Schacht: ({ schachts }) =>
    [...schachts.values()].map(({ id, number, address }) => ({ id, label: join(number, address) })),
  Kvz: (project) => [...project.kvz.keys()].map((id) => listPoint(project, 'Kvz', id)),
  Muffe: (project) =>
    [...project.muffen.values()].map(({ id, schachtId }) => ({
      ...listPoint(project, 'Muffe', id),
      parentId: schachtId,
    })),
  Pop: (project) => [...project.pops.keys()].map((id) => listPoint(project, 'Pop', id)),
  CableConnection: (project) =>
    [...project.cables.values()].map((cable) => ({
      id: cable.id,
      label: join(
        nameCable(cable),
        describeRun(
          project,
          cable.ends.map(({ point }) => point),
        ),
      ),
    })),
  Microduct: ({ bundles }) =>
    [...bundles.values()].flatMap((bundle) =>
      bundle.ducts.map(({ id, number, color, recordedColor, identifier }) => ({
        id,
        label: join(bundle.designation, `${number}`, german.reziz.colors[recordedColor ?? color], identifier),
        parentId: bundle.id,
      })),
    ),
  CableTube: (project) =>
    [...project.tubes.values()].map((tube) => ({
      id: tube.id,
      label: nameTube(project, tube),
      parentId: tube.cableId,
    })),
  Evs: (project) =>
    [...project.evs.values()].map(({ id, number, popId }) => ({
      id,
      label: join(`EVS ${number}`, project.pops.get(popId)?.designation),
      parentId: popId,
    })),
  EvsCassette: ({ evs }) =>
    [...evs.values()].flatMap((unit) =>
      unit.cassettes.map(({ id, number }) => ({ id, label: `${number}`, parentId: unit.id })),
    ),
  EvsPosition: ({ evs }) =>
    [...evs.values()].flatMap((unit) =>
      unit.cassettes.flatMap((cassette) =>
        cassette.positions.map(({ id, code }) => ({ id, label: code, parentId: cassette.id })),
      ),
    ),
};

export function nameTube(project: ProjectRecord, { cableId, number }: TubeRecord): string {
  const cable = found(findCable(project, cableId));
  return join(
    nameCable(cable) ||
      describeRun(
        project,
        cable.ends.map(({ point }) => point),
      ),
    `${number}`,
  );
}

function listPoint(project: ProjectRecord, kind: 'Kvz' | 'Muffe' | 'Pop', id: string): ListedObject {
  const { label, address } = describePoint(project, { kind, id });
  return { id, label: join(label, address) };
}

/** Empty for a cable that was created without a name: its line identifier is then a random one. */
function nameCable({ cableDesignation, lineIdentifier }: CableRecord): string {
  return cleanLabel(cableDesignation ?? lineIdentifier, '');
}

function join(...parts: readonly (string | null | undefined)[]): string {
  return parts
    .map((part) => cleanLabel(part, ''))
    .filter(Boolean)
    .join(' · ');
}
