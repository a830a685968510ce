/*
 * Builds a network path in steps that depend on one another: places, then the cables between them,
 * then the plans that splice their tubes, then the work on the closures and some comments. The
 * steps share nothing but the site, and find the records of earlier steps there by name. Renaming
 * a place or cable therefore means changing its name in the later steps too. PoP Aue has to exist
 * beforehand, together with an active plan, since the path joins both. The second argument of by
 * sets how many days ago something happened, independently of the order of the calls.
 */
import { addComment } from '../changes/addComment.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { createCable, type NewCable } from '../changes/createCable.ts';
import { createKvz } from '../changes/createKvz.ts';
import { createMuffe } from '../changes/createMuffe.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { createSchacht } from '../changes/createSchacht.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { addPlan, addToPlan, spliceRange } from './addPlan.ts';
import type { Demo } from './Demo.ts';
import { nowhere, placeOnMap } from './placeOnMap.ts';

/**
 * Adds a signal path along the Mühlenweg, from PoP Aue through M5 and M6 to KVz 61, and a ring cable on to KVz 62.
 */
export function addSignalPaths(demo: Demo): void {
  addPlaces(demo);
  layCables(demo);
  planSplices(demo);
  prepareClosures(demo);
  discussCabinet(demo);
}

function addPlaces({ site, by, office }: Demo): void {
  const change = by(office, 20);
  const note = null;
  const schacht = createSchacht(site, change, {
    number: 'S27',
    address: 'Mühlenweg 3',
    note,
    ...placeOnMap(75),
  });
  // Its address is a parcel of land, since there is no street.
  const remote = createSchacht(site, change, { number: 'S28', address: 'Flurstück 112/4', note, ...nowhere });
  createMuffe(site, change, schacht.id, 'M5');
  createMuffe(site, change, remote.id, 'M6');
  // The number also sets the place on the map: 61 gives placeOnMap(71) and 62 gives
  // placeOnMap(72), next to the 75 of S27.
  for (const number of [61, 62]) {
    createKvz(site, change, {
      number: `KVz ${number}`,
      address: `Mühlenweg ${number}`,
      plannedCassettes: 4,
      ...placeOnMap(10 + number),
    });
  }
  createPop(site, change, { designation: 'MFG Nord', address: null, note, physicalType: 'MFG' });
}

function layCables({ site, by, office }: Demo): void {
  const change = by(office, 20);
  const muffe = (name: string) =>
    ({ kind: 'Muffe', id: findDemoRecord(site.muffen, 'designation', name).id }) as const;
  const kvz = (name: string) => ({ kind: 'Kvz', id: findDemoRecord(site.kvz, 'number', name).id }) as const;
  // The identifier is taken from the number of cables before the new one is created, so with nine
  // cables in the site the next is L-10. The given fields are spread last and would replace the
  // designation if they had one.
  const lay = (
    a: NewCable['a'],
    b: NewCable['b'],
    cableDesignation: string,
    fields: NewCable['fields'] = {},
  ) =>
    createCable(site, change, {
      a,
      b,
      lineIdentifier: `L-${site.cables.size + 1}`,
      construction: { rezizCount: 72, fibersPerTube: 12 },
      fields: { cableDesignation, ...fields },
    });
  const pop = { kind: 'Pop', id: findDemoRecord(site.pops, 'designation', 'PoP Aue').id } as const;
  lay(pop, muffe('M5'), 'HK 4 Mühlenweg', { origin: 'POP', cableColor: 'ORANGE' });
  lay(muffe('M5'), muffe('M6'), 'HK 5 Mühlenweg', { cableColor: 'BLACK' });
  const distribution = lay(muffe('M6'), kvz('KVz 61'), 'VK 6 Mühlenweg', { cableColor: 'WHITE' });
  const ring = lay(kvz('KVz 61'), kvz('KVz 62'), 'VK 7 Mühlenweg');
  // No plan splices the two cables at KVz 61. This pair is what states that the one continues as
  // the other.
  site.continuities.push({ sourceCableId: distribution.id, targetCableId: ring.id });
}

/**
 * Tube 1 is spliced all the way to the cabinet, tube 2 only at the POP, and tube 3 nowhere. The plan of M5 leaves
 * out tube 4, and M6 keeps tubes 5 and 6 in reserve.
 */
function planSplices({ site, by, office, crew2 }: Demo): void {
  const change = by(office, 15);
  const muffeId = (name: string) => findDemoRecord(site.muffen, 'designation', name).id;
  const cable = (name: string) => findDemoRecord(site.cables, 'cableDesignation', name);
  const [trunk, link] = [cable('HK 4 Mühlenweg'), cable('HK 5 Mühlenweg')];
  const distribution = cable('VK 6 Mühlenweg');

  // Splices tubes 1 to 3 of the trunk to the tubes of the same number in the link.
  const first = addPlan(site, change, {
    owner: { kind: 'Muffe', id: muffeId('M5') },
    status: 'APPROVED',
    cables: [
      [trunk, 'INCOMING'],
      [link, 'OUTGOING'],
    ],
    splices: spliceRange([trunk, 1], [link, 1], 3),
  });
  // Tube ids count from zero, so index 3 is tube 4. Taking its reserve away leaves the tube
  // neither spliced nor in reserve in this plan.
  first.reserves = first.reserves.filter(({ tubeId }) => tubeId !== link.tubeIds[3]);
  const second = addPlan(site, change, {
    owner: { kind: 'Muffe', id: muffeId('M6') },
    status: 'APPROVED',
    cables: [
      [link, 'INCOMING'],
      [distribution, 'OUTGOING'],
    ],
    splices: spliceRange([link, 1], [distribution, 1], 4),
  });
  // With 72 fibres at 12 per tube the cable has six tubes. The plan splices four of them, which
  // leaves 5 and 6, and index 4 is tube 5. The changes below are made to the plan's own reserve.
  const kept = found(second.reserves.find(({ tubeId }) => tubeId === distribution.tubeIds[4]));
  kept.evsNumber = 3;
  kept.note = 'Für den zweiten Bauabschnitt';

  const { id: popId } = findDemoRecord(site.pops, 'designation', 'PoP Aue');
  const evs = createEvs(site, change, popId, { number: 3, note: null });
  // The POP already has an active plan, so the trunk and its splices are added to that one instead
  // of a second plan.
  const atPop = found(findActivePlan(site, popId));
  // The new splices are picked by their order in the list below: tubes 1 and 2. The third isn't
  // picked and so stays open.
  const [popSplice, nextPopSplice] = addToPlan(atPop, change, {
    cables: [[trunk, null]],
    splices: [
      { source: [trunk, 1], position: [evs, 1, 'A'] },
      { source: [trunk, 2], position: [evs, 1, 'B'] },
      { source: [trunk, 3], position: [evs, 2, 'A'] },
    ],
  });

  // Tube 1 appears here for M5, M6 and the POP, which completes its path. The second splice at the
  // POP is the sole one for tube 2. Another row would lengthen the path of a tube.
  const done = [
    [first, first.assignments[0]],
    [second, second.assignments[0]],
    [atPop, popSplice],
    [atPop, nextPopSplice],
  ] as const;
  for (const [plan, splice] of done) {
    completeSplice(site, plan, found(splice), by(crew2, 4), { completed: true, version: 0 });
  }
}

/** Completes everything that has to be done before splicing. */
function prepareClosures({ site, by, crew2 }: Demo): void {
  // Dated ten days ago, and so before the splices that were completed four days ago, although this
  // runs after them.
  const change = by(crew2, 10);
  for (const name of ['M5', 'M6']) {
    const muffe = findDemoRecord(site.muffen, 'designation', name);
    tickMuffeItem(site, muffe, change, 'ENCLOSURE', { completed: true, version: 0 });
    chooseMuffeCassettes(site, muffe, change, { installedCassettes: 6, version: 0 });
    // The version is read from each direction, whereas the item and the cassettes above are
    // expected to be at version 0.
    for (const direction of muffe.works) {
      changeDirection(site, muffe, direction, change, { prepared: true, version: direction.version });
    }
  }
}

/**
 * The days run from 9 down to 6, so the dates of the comments agree with the order in which they
 * are added.
 */
function discussCabinet({ site, by, crew1, crew2 }: Demo): void {
  const kvz = { kind: 'Kvz', id: findDemoRecord(site.kvz, 'number', 'KVz 61').id } as const;
  addComment(site, kvz, by(crew1, 9), { text: 'Zufahrt nur über den Hof.' });
  addComment(site, kvz, by(crew2, 8), { text: 'Sockel steht schief.' });
  // The ampersand and the less-than sign have a meaning in HTML, so this text shows whether a page
  // displays them as plain characters.
  addComment(site, kvz, by(crew1, 7), { text: 'Schlüssel bei Müller & Sohn, Abstand zur Mauer < 30 cm.' });
  addComment(site, kvz, by(crew2, 6), { text: 'Sockel ist gerichtet.' });
}
