/*
 * Records two open pair proposals on the draft of a closure, and for each a source that points to
 * a region in a document. The document entry is made first, because both regions carry its id. The
 * draft, the closure and the cables must exist already.
 */
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import type { PairProposalRecord } from '../records/corrections.ts';
import { findDraft } from '../records/findPlan.ts';
import type { Demo } from './Demo.ts';

/** What a document suggests for the first draft of M2. The second pair can't be spliced: C7 has 8 fibres in a tube. */
export function addPairProposals({ planning: project, by, office }: Demo): void {
  const { newId } = by(office, 4);
  const plan = found(findDraft(project, findDemoRecord(project.muffen, 'designation', 'M2').id));
  const document = { title: 'Spleißplan Birkenpark', documentVersion: 'v1' };
  const documentId = newId();
  project.sourceDocuments.push({ id: documentId, ...document });
  // Tubes are numbered from 1 but stored from index 0, so tube 2 of C4 is `tubeIds[1]`.
  const tubeOf = (cable: string, number: number) =>
    found(findDemoRecord(project.cables, 'cableDesignation', cable).tubeIds[number - 1]);

  // Varies the tube of C4 and the target cable; the target is tube 1 in both calls. `sourceKey`
  // also serves as the region's note.
  function suggest(source: number, target: string, sourceKey: string): void {
    const proposal: PairProposalRecord = {
      kind: 'PAIR',
      id: newId(),
      planId: plan.id,
      sourceKey,
      version: 0,
      state: 'OPEN',
      sourceTubeId: tubeOf('C4', source),
      targetTubeId: tubeOf(target, 1),
    };
    project.proposals.set(proposal.id, proposal);
    project.objectSources.push({
      kind: 'SpliceProposal',
      objectId: proposal.id,
      region: { id: newId(), documentId, ...document, pageNumber: 3, note: sourceKey, isCurrent: true },
    });
  }
  suggest(1, 'C5', 'Zeile 1');
  suggest(2, 'C7', 'Zeile 2');
}
