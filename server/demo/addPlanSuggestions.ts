/*
 * Adds two pair proposals to the draft of a closure and one position proposal to the draft of a
 * POP. The pairs are written straight into the project's maps with a region each, while the
 * position goes through `recordProposal`. The documents, cables and both drafts must exist first.
 */
import { createEvs } from '../changes/createPop.ts';
import { openProposal, recordProposal } from '../changes/recordProposal.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { PairProposalRecord } from '../records/corrections.ts';
import type { RegionRecord } from '../records/documents.ts';
import { findDraft } from '../records/findPlan.ts';
import type { Demo } from './Demo.ts';

/** Adds proposals from documents to the drafts of the planning project. */
export function addPlanSuggestions(demo: Demo): void {
  suggestPairs(demo);
  suggestPosition(demo);
}

/** Suggests splices for the first draft of M2. The second can't be made, since C7 has 8 fibres per tube. */
function suggestPairs(demo: Demo): void {
  const { planning: project, by, office } = demo;
  const change = by(office, 4);
  const { newId } = change;
  const paper = { title: 'Spleißplan Birkenpark', documentVersion: 'v1' };
  project.sourceDocuments.push({ id: newId(), ...paper });
  // The regions belong to version C of the plan, so `addPlans` has to run earlier.
  const { id: documentId } = findDemoRecord(project.documents, 'documentVersion', 'C');

  // `source` is both the tube of C4 and the row on the page, which places the region.
  function suggest(source: number, target: string, note: string): void {
    const proposal: PairProposalRecord = {
      kind: 'PAIR',
      ...openProposal(draftOf(demo, 'muffen', 'M2'), change, { sourceKey: note }),
      sourceTubeId: tubeOf(demo, 'C4', source),
      targetTubeId: tubeOf(demo, target, 1),
    };
    project.proposals.set(proposal.id, proposal);
    // The coordinates are fractions below 1. Row 1 starts at y 0.153 and row 2 at 0.186; with a
    // height of 0.03, the regions don't overlap.
    const region: RegionRecord = {
      ...{ id: newId(), documentId, pageNumber: 3, note, version: 0 },
      ...{ x: 0.08, y: 0.12 + source * 0.033, width: 0.4, height: 0.03 },
      selectionType: 'SPLICE_TABLE',
      origin: { objectType: 'SpliceProposal', objectId: proposal.id },
      entryId: null,
    };
    project.regions.set(region.id, region);
  }
  suggest(1, 'C5', 'Zeile 1');
  suggest(2, 'C7', 'Zeile 2');
}

/** Suggests a position for the draft that is to replace the plan of P1, on an EVS that nobody has checked yet. */
function suggestPosition(demo: Demo): void {
  const { planning: project, by, office } = demo;
  const change = by(office, 4);
  const plan = draftOf(demo, 'pops', 'P1');
  // Comes before the proposal, which names this EVS by its number 4. The owner of the draft is the
  // POP itself.
  createEvs(project, change, plan.ownerId, { number: 4, note: null });
  recordProposal(project, plan, change, {
    version: plan.version,
    sourceTubeId: tubeOf(demo, 'C1', 8),
    evsNumber: 4,
    cassetteNumber: 1,
    positionCode: 'A',
  });
}

function draftOf({ planning }: Demo, kind: 'muffen' | 'pops', name: string) {
  // The wider type lets one lookup serve closures and POPs, as both have an id and a designation.
  const owners: ReadonlyMap<string, { readonly id: string; readonly designation: string }> = planning[kind];
  return found(findDraft(planning, findDemoRecord(owners, 'designation', name).id));
}

/**
 * Counts tubes from 1, so tube 8 is at index 7.
 */
function tubeOf({ planning }: Demo, cable: string, number: number): string {
  return found(findDemoRecord(planning.cables, 'cableDesignation', cable).tubeIds[number - 1]);
}
