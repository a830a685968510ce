/*
 * Creates the places of the working project, then the cables between them, then the duct bundles,
 * and returns the records that plans, field work and comments build on. Nearly everything goes
 * through the create functions with one shared change, so the records have the same time. Some
 * objects deliberately lack a position, a number or a construction, so that screens meet
 * incomplete data too.
 */
import { createBundle } from '../changes/createBundle.ts';
import { createCable, type NewCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { WorkingPeople } from './fillWorkingProject.ts';

/**
 * Taken from the return value, so a record added there is at once available to the steps of
 * fillWorkingProject.
 */
export type WorkingNetwork = ReturnType<typeof layWorkingNetwork>;

/** The objects and cables of the project that crews work in. */
export function layWorkingNetwork(project: ProjectRecord, { by, office, drums }: WorkingPeople) {
  // Ids are made in the order of the calls, so a record inserted in between shifts the ids of
  // those created after it.
  const change = by(office, 60);
  // Spreads the objects along a line: 10 gives latitude 52.505 and longitude about 13.4067. Equal
  // numbers give the same spot, as for S10 and KVz 1.
  const place = (number: number) => ({ latitude: 52.5 + number / 2000, longitude: 13.4 + number / 1500 });
  const nowhere = { latitude: null, longitude: null };

  const pop1 = createPop(project, change, {
    designation: 'PoP Aue',
    address: 'Bahnhofstraße 1',
    note: 'Schlüssel bei der Hausverwaltung',
    ...place(0),
  });
  const pop2 = createPop(project, change, {
    designation: 'MFG Süd',
    address: 'Südring 12',
    note: null,
    physicalType: 'MFG',
    ...place(70),
  });
  const evs1 = createEvs(project, change, pop1.id, { number: 1, note: null });
  const evs2 = createEvs(project, change, pop1.id, { number: 2, note: null });
  // Only the first EVS is confirmed; the second stays open.
  evs1.occupancyConfirmedAt = change.at;

  const schacht1 = createSchacht(project, change, {
    number: 'S1',
    address: 'Auenstraße 4',
    note: 'Deckel schwer, zu zweit öffnen',
    ...place(2),
  });
  const schacht2 = createSchacht(project, change, {
    number: 'S2',
    address: 'Wiesenweg 9',
    note: null,
    ...nowhere,
  });
  const unnumbered = createSchacht(project, change, { address: 'Wiesenweg 20', note: null, ...place(5) });
  // S3 to S26 serve no closure or cable; they only fill the lists and the map.
  for (let number = 3; number <= 26; number += 1) {
    createSchacht(project, change, {
      number: `S${number}`,
      address: `Uferweg ${number}`,
      note: null,
      ...place(number),
    });
  }
  const muffe1 = createMuffe(project, change, schacht1.id, 'M1');
  const muffe2 = createMuffe(project, change, unnumbered.id, 'M2');
  // The house drops name their source cable by text. It has to match the designation of the cable
  // former below, Altkabel 7.
  const houseMuffe = createMuffe(project, change, schacht2.id, 'M3', [
    houseDrop(change.newId(), 1, 'Wiesenweg 11'),
    houseDrop(change.newId(), 2, 'Wiesenweg 13'),
  ]);
  const muffe4 = createMuffe(project, change, schacht1.id, 'M4');

  const kvz1 = createKvz(project, change, {
    number: 'KVz 1',
    address: 'Lindenallee 1',
    plannedCassettes: 12,
    ...place(10),
  });
  createKvz(project, change, {
    number: 'KVz 2',
    address: 'Lindenallee 2',
    plannedCassettes: 4,
    ...nowhere,
  });
  const kvz3 = createKvz(project, change, {
    number: 'KVz 3',
    address: 'Lindenallee 3',
    plannedCassettes: 4,
    ...place(12),
  });
  // The number of this cabinet is a generated id instead of a readable one like KVz 4.
  createKvz(project, change, {
    number: change.newId(),
    address: 'Am Anger 5',
    plannedCassettes: 4,
    ...place(13),
  });
  const others: KvzRecord[] = [];
  // Creates KVz 4 to KVz 53 at the places 14 to 63, beyond KVz 3 at 12 and the cabinet at 13. The
  // order matters to callers: others[0] is KVz 4.
  for (let number = 4; number <= 53; number += 1) {
    const street = number <= 9 ? 'Lindenallee' : 'Gartenstraße';
    const address = `${street} ${number}`;
    others.push(
      createKvz(project, change, {
        number: `KVz ${number}`,
        address,
        plannedCassettes: 4,
        ...place(10 + number),
      }),
    );
  }

  // The ends for the cables. The const assertion keeps each kind a literal such as 'Pop' instead
  // of any string.
  const point = {
    pop1: { kind: 'Pop', id: pop1.id },
    pop2: { kind: 'Pop', id: pop2.id },
    muffe1: { kind: 'Muffe', id: muffe1.id },
    muffe2: { kind: 'Muffe', id: muffe2.id },
    houseMuffe: { kind: 'Muffe', id: houseMuffe.id },
    muffe4: { kind: 'Muffe', id: muffe4.id },
    kvz1: { kind: 'Kvz', id: kvz1.id },
    kvz3: { kind: 'Kvz', id: kvz3.id },
    kvz4: { kind: 'Kvz', id: others[0]?.id ?? '' },
  } as const;
  // Counts the cables for their line identifiers. The properties of cables are evaluated from top
  // to bottom, so trunk becomes L-1 and changedOut L-10; moving one renumbers those after it.
  let line = 0;
  const lay = (
    a: NewCable['a'],
    b: NewCable['b'],
    rezizCount: number | null,
    fields: NonNullable<NewCable['fields']> = {},
  ) => {
    line += 1;
    // A count of null means that nothing is known about the construction, as for the cable
    // unknown. The others have 12 fibres per tube.
    const construction = rezizCount === null ? null : { rezizCount, fibersPerTube: 12 };
    return createCable(project, change, { a, b, lineIdentifier: `L-${line}`, construction, fields });
  };
  const cables = {
    trunk: lay(point.pop1, point.muffe1, 288, {
      cableDesignation: 'HK 1 Bahnhofstraße',
      origin: 'POP',
      cableColor: 'BLUE',
      cableDrumId: drums.get('DR-288-01')?.id ?? null,
    }),
    secondTrunk: lay(point.pop1, point.muffe2, 72, {
      cableDesignation: 'HK 2 Wiesenweg',
      origin: 'POP',
      cableColor: 'GREEN',
    }),
    kvz1: lay(point.muffe1, point.kvz1, 96, {
      cableDesignation: 'VK 1 Lindenallee',
      cableColor: 'YELLOW',
      cableDrumId: drums.get('DR-96-01')?.id ?? null,
    }),
    kvz1Second: lay(point.muffe1, point.kvz1, 48, {
      cableDesignation: 'VK 2 Lindenallee',
      cableColor: 'RED',
    }),
    kvz3: lay(point.muffe1, point.kvz3, 24, {
      cableDesignation: 'VK 3 Lindenallee',
      cableDrumId: drums.get('DR-24-01')?.id ?? null,
    }),
    transit: lay(point.muffe1, point.muffe2, 96, {
      cableDesignation: 'VK 4 Wiesenweg',
      cableColor: 'VIOLET',
    }),
    unknown: lay(point.muffe1, point.houseMuffe, null),
    former: lay(point.houseMuffe, point.muffe1, 48, {
      cableDesignation: 'Altkabel 7',
      origin: 'POP',
      legacyLabel: true,
    }),
    changed: lay(point.pop2, point.muffe4, 48, { cableDesignation: 'HK 3 Südring', origin: 'POP' }),
    changedOut: lay(point.muffe4, point.kvz4, 48, { cableDesignation: 'VK 5 Gartenstraße' }),
  };
  const bundle = createBundle(project, change, {
    designation: 'MRV 14 Aue',
    ductCount: 14,
    diameter: 10,
    note: null,
    locations: [
      { type: 'SCHACHT', id: schacht1.id },
      { type: 'KVZ', id: kvz1.id },
      { type: 'POP', id: pop1.id },
    ],
    extraMarkings: [
      { color: 'RED', identifier: 'Ring' },
      { color: 'GREEN', identifier: 'Doppelring' },
    ],
  });
  createBundle(project, change, {
    designation: 'MRV 12 Wiesenweg',
    ductCount: 12,
    diameter: 7,
    note: 'Rohr 12 gequetscht',
    locations: [{ type: 'SCHACHT', id: schacht2.id }],
    extraMarkings: [],
  });
  // Both ends of the cable lie in the same duct, the first of the bundle. The bundle has locations
  // at S1, where M1 sits, and at KVz 1, so it passes both ends.
  cables.kvz1.ends[0].microductId = bundle.ducts[0]?.id ?? null;
  cables.kvz1.ends[1].microductId = bundle.ducts[0]?.id ?? null;
  // Leaves out what no later step needs, such as the second POP and M2.
  return { pop1, evs1, evs2, muffe1, muffe4, kvz1, kvz3, others, cables };
}

/**
 * Describes one house served from a tube of the old cable: tube 1 leads to Wiesenweg 11, tube 2 to
 * Wiesenweg 13.
 */
function houseDrop(id: string, sourceTube: number, targetLabel: string) {
  return { id, sourceCable: 'Altkabel 7', sourceTube, fibers: 4, targetLabel, note: null };
}
