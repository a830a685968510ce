/*
 * Builds one small, consistent import for tests: a workspace, a task, a review and the impact of
 * an action. The workspace describes the same few connections several times, as splice rows, EVS
 * slots, rows by cable and reserves, so a change in one place has to be repeated in the others.
 * The shared ids below tie these views together. The metrics of the review are written by hand and
 * match the workspace: four objects, two cables, two active splices and three reserves. Tests
 * spread these constants into new objects to vary them.
 */
import type {
  ActionImpact,
  EngineeringGroup,
  EngineeringReview,
} from '../../core/contracts/engineeringReview.ts';
import type {
  EngineeringEvsSlot,
  EngineeringEvsUnit,
  EngineeringWorkspace,
} from '../../core/contracts/engineeringWorkspace.ts';

/**
 * The cable from the POP to the closure, labelled HK 1. Tests open editors with this id as a
 * literal, so changing it here alone would leave them pointing at a cable that doesn't exist.
 */
const trunk = 'Cables-2';
/**
 * The cable from the closure to the cabinet. Its tubes 1 and 2 are the outgoing side of the two
 * active splices, whose incoming side is tubes 1 and 2 of the trunk cable.
 */
const branch = 'Cables-3';
/**
 * Both cables meet here: it is the end of the trunk cable and the start of the branch cable, and
 * it holds the splice rows. Tests name this id as a literal, too.
 */
const closure = 'Muffe-2';
/**
 * Besides being the end of the branch cable, this is the object that `testGroup` refers to.
 */
const cabinet = 'KVz-2';

/** An EVS with three cassettes. The trunk cable's first two tubes occupy the first cassette of unit 1. */
function makeUnit(evsNumber: number): EngineeringEvsUnit {
  // Yields six slots in the order 1A, 1B, 2A, 2B, 3A, 3B. The `as const` keeps the literal types
  // of the numbers and letters, which would otherwise widen to number and string and no longer fit
  // a slot.
  const slots = ([1, 2, 3] as const).flatMap((cassetteNumber) =>
    (['A', 'B'] as const).map((positionCode, side): EngineeringEvsSlot => {
      // Each cassette spans 24 fibres and each position 12, counted from 1. Position A of cassette
      // 1 covers 1 to 12 and B covers 13 to 24; position B of cassette 3 starts at 2 * 24 + 12 + 1
      // = 61 and ends at 72.
      const rezizStart = (cassetteNumber - 1) * 24 + side * 12 + 1;
      // True for both positions of that cassette, so tube 1 sits at A and tube 2 at B.
      // `evsByCable` states the same assignment from the cable's point of view and has to agree
      // with it.
      const occupied = evsNumber === 1 && cassetteNumber === 1;
      return {
        ...{ cassetteNumber, positionCode, rezizStart, rezizEnd: rezizStart + 11, occupied },
        occupiedByCableLabel: occupied ? 'HK 1' : '',
        occupiedByHkBd: occupied ? side + 1 : null,
        conflictCount: occupied ? 1 : 0,
        unavailableReason: '',
      };
    }),
  );
  // Counted from the slots so that it can't contradict them: 4 of 6 for unit 1, and 6 of 6 for any
  // other unit.
  const freeSlots = slots.filter(({ occupied }) => !occupied).length;
  // The id is one higher than the EVS number, so unit 1 is 'EVS-2' and unit 2 is 'EVS-3'.
  return { id: `EVS-${evsNumber + 1}`, evsNumber, panelNumber: 1, freeSlots, slots };
}

/**
 * Values that both cables share. They are spread first, so a cable can override one by naming it
 * afterwards. The spread is shallow: both cables hold the same `engineeringWarnings` array, and a
 * test that changed it in place would change both.
 */
const cable = {
  cableColor: 'schwarz',
  microductDiameterMm: 14,
  isConduitOnly: false,
  hasMissingFrom: false,
  hasMissingTo: false,
  note: '',
  engineeringWarnings: [],
};

/**
 * Values shared by the three reserves, which all lie on the trunk cable. Each reserve adds its own
 * sheet, row and tube number: 3 in the closure, 4 at the POP and 5 still unassigned.
 */
const reserve = { cableLabel: 'HK 1', cableId: trunk, kvzLabel: '', note: '' };

/** A POP, a trunk cable from there to a closure, and a cable from the closure to a cabinet. */
export const testWorkspace: EngineeringWorkspace = {
  isUniversal: true,
  multiPopBlocked: false,
  pops: [
    {
      ...{ id: 'PoP-2', number: 'PoP-01', physicalType: 'POP' },
      ...{ address: 'Bahnhofstraße 1', city: 'Musterstadt', note: '', isProvisional: false },
    },
  ],
  cables: [
    {
      ...cable,
      ...{ id: trunk, designation: 'HK 1', rezizCount: 96, tubeCount: 8, cableType: 'Hauptkabel' },
      ...{ fromType: 'POP', fromId: 'PoP-2', fromLabel: 'PoP-01' },
      ...{ toType: 'MUFFE', toId: closure, toLabel: 'M1' },
      ...{ microductColor: 'rot', microductCount: 7, microductRaw: '7x14 rot', designLengthMeters: 420.5 },
      dependentEvsCount: 2,
      bdAssignments: [],
    },
    {
      ...cable,
      ...{ id: branch, designation: 'VK 201', rezizCount: 24, tubeCount: 2, cableType: 'Verteilerkabel' },
      ...{ fromType: 'MUFFE', fromId: closure, fromLabel: 'M1' },
      ...{ toType: 'KVZ', toId: cabinet, toLabel: 'KVz 201' },
      ...{ microductColor: 'gelb', microductCount: 12, microductRaw: '12x7 gelb', designLengthMeters: null },
      dependentEvsCount: 0,
      bdAssignments: [
        { bd: 1, hkBd: 1, targetKvzLabel: 'KVz 201', reviewStatus: 'CONFIRMED' },
        { bd: 2, hkBd: 2, targetKvzLabel: 'KVz 201', reviewStatus: 'REVIEW_REQUIRED' },
      ],
    },
  ],
  muffes: [
    {
      ...{ id: closure, label: 'M1', designation: 'M1', muffeType: 'BRANCHING' },
      ...{ schachtAddress: 'Lindenweg 2, 12345 Musterstadt', note: '' },
      connectedCableIds: [trunk, branch],
      spliceRows: [
        {
          ...{ row: 2, incomingCableId: trunk, incomingHkBd: 1, outgoingCableId: branch, outgoingBd: 1 },
          ...{ spliceType: 'SPLICE', reviewStatus: 'CONFIRMED' },
        },
        {
          ...{ row: 3, incomingCableId: trunk, incomingHkBd: 2, outgoingCableId: branch, outgoingBd: 2 },
          ...{ spliceType: 'SPLICE', reviewStatus: 'REVIEW_REQUIRED' },
        },
        {
          ...{ row: 4, incomingCableId: '', incomingHkBd: null, outgoingCableId: trunk, outgoingBd: 3 },
          ...{ spliceType: 'RESERVE', reviewStatus: 'CONFIRMED' },
        },
      ],
      unallocatedTubes: [
        { cableId: trunk, cableLabel: 'HK 1', tubePrefix: 'HK-Bd', rezizCount: 96, tubes: [5, 6, 7, 8] },
      ],
    },
  ],
  kvzs: [
    {
      ...{ id: cabinet, number: 'KVz 201', address: 'Lindenweg 8, 12345 Musterstadt' },
      ...{ city: 'Musterstadt', housingType: 'Gr. 1', note: '' },
    },
  ],
  schachts: [
    {
      ...{ id: 'Schacht-2', number: 'S-101', address: 'Lindenweg 2, 12345 Musterstadt' },
      ...{ city: 'Musterstadt', note: '' },
    },
  ],
  evsUnits: [makeUnit(1), makeUnit(2)],
  evsByCable: [
    {
      ...{ cableId: trunk, cableDesignation: 'HK 1', rezizCount: 96, tubeCount: 8 },
      ...{ fromLabel: 'PoP-01', toLabel: 'M1', originalEvsValue: '1', neededEvsCount: 2, isPopDefined: true },
      rows: [1, 2, 3, 4, 5, 6, 7, 8].map((hkBd) => ({
        hkBd,
        evsNumber: hkBd <= 2 ? 1 : null,
        cassetteNumber: hkBd <= 2 ? 1 : null,
        positionCode: hkBd <= 2 ? (hkBd === 1 ? 'A' : 'B') : null,
        reserveStatus: hkBd <= 2 ? 'ACTIVE' : 'RESERVE',
        downstreamRoute: hkBd <= 2 ? 'M1 → KVz 201' : '',
        reasonCode: '',
        conflictReason: '',
      })),
    },
  ],
  reserves: {
    muffeLocal: [
      {
        ...{ ...reserve, id: 'SpliceMap-4', sheet: 'SpliceMap', row: 4, scope: 'MUFFE_LOCAL' },
        ...{ objectLabel: 'M1', tubeNumber: 3, reviewStatus: 'CONFIRMED' },
      },
    ],
    popReserves: [
      {
        ...{ ...reserve, id: 'EVSSpliceMap-4', sheet: 'EVSSpliceMap', row: 4, scope: 'POP' },
        ...{ objectLabel: 'PoP-01', tubeNumber: 4, reviewStatus: 'CONFIRMED' },
      },
    ],
    unassigned: [
      {
        ...{ ...reserve, id: 'SpliceMap-5', sheet: 'SpliceMap', row: 5, scope: 'UNASSIGNED' },
        ...{ objectLabel: 'M1', tubeNumber: 5, reviewStatus: 'REVIEW_REQUIRED' },
      },
    ],
    activeSpliceCount: 2,
  },
};

/** A task without an editor, actions or translated texts. */
export const testGroup: EngineeringGroup = {
  id: 'group:1',
  type: 'GENERIC',
  severity: 'BLOCKER',
  resolutionState: 'OPEN',
  cascadingIssueCount: 0,
  ...{ titleKey: '', titleParams: {}, descriptionKey: '', descriptionParams: {}, cause: '' },
  objectRef: { kind: 'KVZ', id: cabinet, label: 'KVz 201' },
  affectedConnectionsCount: 0,
  relatedObjects: [],
  dependsOnGroupIds: [],
  allowedActions: [],
  allowedEditor: 'INFO_ONLY',
  childIssues: [],
  sourceTrace: [],
};

/** The review of `testSession`, without tasks. */
export const testReview: EngineeringReview = {
  version: 1,
  modelHash: 'hash-1',
  projectName: 'Lindenhof',
  locality: 'Musterstadt',
  canApply: true,
  canUndo: false,
  metrics: {
    objectsCount: 4,
    cablesCount: 2,
    activeSplicesCount: 2,
    reservesCount: 3,
    blockerCount: 0,
    reviewRequiredCount: 0,
    infoCount: 0,
  },
  groups: [],
  history: [],
  workspace: testWorkspace,
};

/** The impact of an action that can be saved. */
export const testImpact: ActionImpact = {
  summary: 'Ein Kabel wird geändert.',
  details: [],
  valid: true,
  validationErrors: [],
  touchesConfirmedAssignments: false,
  affectedCables: 1,
  affectedEvsAssignments: 0,
  affectedPopSplices: 0,
  affectedMuffeSplices: 0,
  affectedReserves: 0,
  resolvedBlockers: 0,
};
