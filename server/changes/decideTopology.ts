/*
 * Applies a reviewer's decision to one derived connection of an analysis and logs it at the
 * analysed document. Confirming, rejecting and editing set a status, while a comment alone leaves
 * it as it is.
 */
import type { TopologyDecisionInput, TopologyItem } from '../../src/core/contracts/recognition.ts';
import type { Change } from '../Change.ts';
import { checkDecision } from '../documents/checkDecision.ts';
import { found, nextVersion } from '../Refusal.ts';
import type { AnalysisRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logAtDocument } from './changeDocument.ts';

/** Records a reviewer's decision on a derived connection. Neither the network nor completed work changes. */
export function decideTopology(
  project: ProjectRecord,
  { documentId, topology }: AnalysisRecord,
  item: TopologyItem,
  change: Change,
  input: TopologyDecisionInput,
): void {
  const { action, comment } = input;
  // The version and the decision are both checked before the first assignment, so a refusal leaves
  // the item untouched.
  const version = nextVersion(item.version, input.version);
  const fields = checkDecision(topology, item, input);
  // Changes the item in place, so the caller must pass the object held by the analysis, not a
  // copy.
  Object.assign(item, { version, decision: { fields, comment } });
  if (action !== 'COMMENT') Object.assign(item, { status: statuses[action], manualNotice: false });
  const document = found(project.documents.get(documentId));
  const changes = { action, reason: comment, ...input.fields };
  logAtDocument(project, change, 'DERIVED_TOPOLOGY_REVIEWED', document, { changes });
}

/** An edited connection still has to be confirmed. */
const statuses = { CONFIRM: 'CONFIRMED', REJECT: 'REJECTED', EDIT: 'NEW' } as const;
