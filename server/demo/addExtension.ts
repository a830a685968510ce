/*
 * Takes a plan through the whole import: a document is written and analysed, splices are typed in
 * by hand, and the complete items are confirmed and applied. The imported application then serves
 * as the source of splice proposals at a closure and a POP. Calls that expect a version read it
 * from the record just before, since earlier steps may have raised it. The days passed to `by`
 * fall as the import proceeds, so that its history reads in the right order.
 */
import type { FieldValues } from '../../src/core/contracts/editing.ts';
import type { ApplicationItemsInput } from '../../src/core/contracts/importApplication.ts';
import { completeAnalysis, startAnalysis } from '../changes/changeAnalysis.ts';
import { reserveTubes } from '../changes/changeDraft.ts';
import { confirmOccupancy } from '../changes/changeEvs.ts';
import { addRegion } from '../changes/changeRegion.ts';
import { applyPreviewed, previewOnCopy } from '../changes/previewOnCopy.ts';
import { publishAnalysis } from '../changes/publishAnalysis.ts';
import { recordProposal } from '../changes/recordProposal.ts';
import { reviewProposal } from '../changes/reviewProposal.ts';
import { applyApplication, previewApplication } from '../document-imports/applyApplication.ts';
import { changeItems } from '../document-imports/changeItems.ts';
import { prepareApplication } from '../document-imports/prepareApplication.ts';
import { proposeSplices } from '../document-imports/proposeSplices.ts';
import { reviewItems } from '../document-imports/reviewItems.ts';
import type { PdfPage } from '../documents/writePdf.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found, Refusal } from '../Refusal.ts';
import type { ApplicationRecord, DocumentRecord } from '../records/documents.ts';
import { findDraft } from '../records/findPlan.ts';
import type { PlanOwner, PlanRecord } from '../records/plans.ts';
import { addPlanDocument } from './addPlanDocument.ts';
import type { Demo } from './Demo.ts';

/**
 * Imports a plan into Birkenpark. Its splices have been proposed for the closure M30 and the POP, and can still be
 * proposed for M31.
 */
export function addExtension(demo: Demo): void {
  // Comes first, since the proposals need the closure, the POP and the cables that the import
  // creates.
  const application = importExtension(demo);
  proposeAtMuffe(demo, application);
  proposeAtPop(demo, application);
}

/**
 * Shared by the decisions, reviews, confirmations and proposals below, which have to give a
 * reason.
 */
const reason = 'Am Plan geprüft.';

/**
 * Printed on the first page, one line for each entry. Some entries are faulty: M32 lies in S52 and
 * VK 22 ends at KVz 409, neither of which is listed, and VK 23 appears both as 24F and as 48F. The
 * other entries refer to objects in this list.
 */
const objects = [
  'PoP Süd, Südring 2',
  'EVS 80, PoP Süd',
  'EVS 81, PoP Süd',
  'Schacht S50, Wiesenweg 5',
  'Schacht S51, Wiesenweg 19',
  'Muffe M30, Schacht S50',
  'Muffe M31, Schacht S51',
  'Muffe M32, Schacht S52',
  'KVz 401, Erlenweg 3',
  'KVz 402, Erlenweg 15',
  'Kabel HK 20, 96F, PoP Süd – M30',
  'Kabel HK 21, 96F, M30 – M31',
  'Kabel VK 20, 96F, M30 – KVz 401',
  'Kabel VK 21, 48F, M31 – KVz 402',
  'Kabel VK 22, 24F, M31 – KVz 409',
  'Kabel VK 23, 24F, M31 – KVz 402',
  'Kabel VK 23, 48F, M31 – KVz 402',
];

/** The splices at M30, M31 and the POP. They are entered by hand, since recognition can't read these lines. */
const splices: readonly (readonly [line: string, fields: FieldValues])[] = [
  ...[1, 2, 3, 4, 5, 6].map((tube) => pair('M30', 'S50', ['HK 20', tube], ['VK 20', tube])),
  [
    'M30: HK 20 Bd 7 Reserve',
    { ...atMuffe('M30', 'S50'), cableDesignation: 'HK 20', tubeNumber: 7, allocationKind: 'RESERVE' },
  ],
  ...[1, 2].map((tube) => pair('M31', 'S51', ['HK 21', tube], ['VK 21', tube])),
  ...[1, 2].map(
    (tube) =>
      [
        `HK 20 Bd ${tube} auf EVS 80, Kassette 1 ${tube === 1 ? 'A' : 'B'}`,
        {
          ...{ ownerType: 'POP', ownerDesignation: 'PoP Süd', cableDesignation: 'HK 20', tubeNumber: tube },
          ...{ evsNumber: 80, cassetteNumber: 1, positionCode: tube === 1 ? 'A' : 'B' },
        },
      ] as const,
  ),
];

/**
 * Gives the fields that place a splice at a closure. The callers add the cable and the tube.
 */
function atMuffe(ownerDesignation: string, schachtNumber: string): FieldValues {
  return { ownerType: 'MUFFE', ownerDesignation, schachtNumber };
}

/**
 * Builds the printed line together with the values typed for it. Tube 3 at M30 gives "M30: HK 20
 * Bd 3 auf VK 20 Bd 3". `typeSplices` finds the line by this text, so it has to be unique on the
 * page.
 */
function pair(
  muffe: string,
  schacht: string,
  [cableDesignation, tubeNumber]: readonly [string, number],
  [targetCableDesignation, targetTubeNumber]: readonly [string, number],
) {
  const target = { targetCableDesignation, targetTubeNumber };
  const line = `${muffe}: ${cableDesignation} Bd ${tubeNumber} auf ${targetCableDesignation} Bd ${targetTubeNumber}`;
  return [line, { ...atMuffe(muffe, schacht), cableDesignation, tubeNumber, ...target }] as const;
}

/**
 * The splices have to stay on the second page, where `typeSplices` looks for them. Lines are 24
 * apart: the last of the 17 objects is at 120 + 16 * 24 = 504, well within the height of 842.
 */
const pages: readonly PdfPage[] = [
  {
    width: 595,
    height: 842,
    lines: [
      { text: 'Ausbau Süd', x: 50, y: 70, size: 22 },
      ...objects.map((text, row) => ({ text, x: 50, y: 120 + row * 24 })),
    ],
  },
  {
    width: 595,
    height: 842,
    lines: [
      { text: 'Belegung', x: 50, y: 70, size: 22 },
      ...splices.map(([text], row) => ({ text, x: 50, y: 120 + row * 24 })),
    ],
  },
];

/** Imports everything that is complete. A first attempt is refused, since its preview is stale. */
function importExtension(demo: Demo): ApplicationRecord {
  const { planning: project, by, office } = demo;
  const plan = { title: 'Ausbau Süd', documentVersion: '2', pages, daysAgo: 19 };
  const document = addPlanDocument(demo, project, plan);
  const run = startAnalysis(demo, project, document, by(office, 18), {
    version: document.version,
    ocr: false,
  });
  // Publishing comes before completing, which gets the version that the run has after it was
  // published.
  publishAnalysis(project, run, by(office, 17.9));
  completeAnalysis(project, run, by(office, 17.8), run.version);
  // The typed splices have to be in the document before the application is prepared from it.
  typeSplices(demo, document);

  const application = prepareApplication(project, document, run, by(office, 17));
  // Keeps the items without a blocking reason. An item with no reasons at all passes as well,
  // since `every` is true for an empty list.
  const whole = reviewItems(project, application).filter(({ reasons }) =>
    reasons.every((code) => !blockingReasons.includes(code)),
  );
  // Chosen once, so that both confirmations cover the same items.
  const ids = whole.map(({ item }) => item.id);
  const confirm = (daysAgo: number) =>
    decide(demo, application, daysAgo, ids, { selected: true, confirmed: true });
  confirm(17);
  const preview = (daysAgo: number) =>
    previewApplication(project, application, by(office, daysAgo), application.version);
  // Taken before the second confirmation, which is what makes it stale. Without that confirmation
  // in between, the first attempt would go through.
  const early = preview(16.9);
  confirm(16.8);
  try {
    applyApplication(project, application, by(office, 16.7), early);
  } catch (error) {
    // Only a refusal is expected here. Other errors are passed on, so that a broken import doesn't
    // go unnoticed.
    if (!(error instanceof Refusal)) throw error;
  }
  // The fresh preview is made while the arguments are evaluated, so nothing can change the
  // application between the preview and its use.
  return applyApplication(project, application, by(office, 16.5), preview(16.6));
}

/**
 * Reasons that a reviewer would have to resolve first. Missing dependencies don't count: they are confirmed, too.
 */
const blockingReasons = [
  'IMPORT_FIELDS_REQUIRED',
  'IMPORT_SUPPORTED_ENDS_REQUIRED',
  'IMPORT_UNRESOLVED_CONFLICT',
  'IMPORT_SOURCE_CONTRADICTION',
];

/**
 * What a decision can set. `decide` supplies the version, the ids and the reason itself.
 */
type Decision = Partial<Omit<ApplicationItemsInput, 'version' | 'ids' | 'reason'>>;

function decide(
  { planning: project, by, office }: Demo,
  application: ApplicationRecord,
  daysAgo: number,
  ids: readonly string[],
  decision: Decision,
): void {
  // Read at the time of the call, so that `decide` can be called repeatedly on the same
  // application.
  const { version } = application;
  changeItems(project, application, by(office, daysAgo), { version, ids: [...ids], reason, ...decision });
}

/** Adds the splices like a user who marks each line on the page and types its values. */
function typeSplices({ planning: project, by, office }: Demo, document: DocumentRecord): void {
  for (const [text, fields] of splices) {
    // Compares the whole text, so the line has to be read from the document exactly as it was
    // printed.
    const line = found(document.pages[1]?.find((candidate) => candidate.text === text));
    // The region takes the rectangle of the line. It proposes a new splice, so there is no
    // existing object to refer to.
    addRegion(project, document, by(office, 17.5), {
      ...line.rectangle,
      ...{ pageNumber: 2, selectionType: 'SPLICE_TABLE', note: '' },
      entryData: {
        ...{ objectType: 'SpliceAssignment', fields, regionIds: [] },
        ...{ proposedAction: 'CREATE', existingObjectId: null },
      },
    });
  }
}

/** Leaves proposals in every state. The sixth pair is in conflict, since its tube was reserved by hand. */
function proposeAtMuffe(demo: Demo, application: ApplicationRecord): void {
  const { planning: project, by, office } = demo;
  const muffe = findDemoRecord(project.muffen, 'designation', 'M30');
  // The proposals looked up next belong to this plan, so it has to be drafted first.
  const plan = propose(demo, application, { ownerKind: 'Muffe', ownerId: muffe.id });
  // Leaves out the proposal for the reserve, so that the indexes below count pairs alone.
  const pairs = [...project.proposals.values()].filter(
    ({ planId, kind }) => planId === plan.id && kind === 'PAIR',
  );
  // Handles the first three pairs, one with each action. The remaining pairs stay open.
  for (const [index, action] of (['ACCEPT', 'REJECT', 'SUPERSEDE'] as const).entries()) {
    const proposal = found(pairs[index]);
    // Read anew for each pair, since a review may change the plan's version as well as the
    // proposal's.
    const versions = { version: proposal.version, planVersion: plan.version };
    reviewProposal(project, proposal, by(office, 14), { ...versions, action, reason });
  }
  // Index 5 is the sixth pair, which the loop hasn't touched. Reserving its source tube takes away
  // the tube that the open proposal wants to splice.
  const { sourceTubeId } = found(pairs[5]);
  const reserve = { version: plan.version, tubeIds: [sourceTubeId], note: 'Für den KVz 403' };
  reserveTubes(project, plan, by(office, 13), reserve);
}

/** Proposes the same position for two tubes, on an EVS whose occupancy has been confirmed. */
function proposeAtPop(demo: Demo, application: ApplicationRecord): void {
  const { planning: project, by, office } = demo;
  const pop = findDemoRecord(project.pops, 'designation', 'PoP Süd');
  const plan = propose(demo, application, { ownerKind: 'Pop', ownerId: pop.id });
  const evs = findDemoRecord(project.evs, 'number', 80);
  confirmOccupancy(project, evs, by(office, 14), { version: evs.version, confirmed: true, reason });
  // The typed splices already put tube 2 of this cable at EVS 80, cassette 1, position B. Index 2
  // is the third tube, so two tubes now compete for that position.
  const trunk = findDemoRecord(project.cables, 'cableDesignation', 'HK 20');
  recordProposal(project, plan, by(office, 13), {
    ...{ version: plan.version, sourceTubeId: found(trunk.tubeIds[2]) },
    ...{ evsNumber: 80, cassetteNumber: 1, positionCode: 'B' },
  });
}

/**
 * Drafts proposals for one owner from the applied import and returns the plan that holds them.
 */
function propose(
  { planning: project, by, office }: Demo,
  { id }: ApplicationRecord,
  owner: PlanOwner,
): PlanRecord {
  // The same write is previewed and then applied, with the token of the preview as the link
  // between the two. The draft is looked up afterwards, once the write has been applied to the
  // project.
  const write = proposeSplices(owner, id, by(office, 15), reason);
  applyPreviewed(project, id, previewOnCopy(project, id, write).token, write);
  return found(findDraft(project, owner.ownerId));
}
