/*
 * Shows the proposals panel on a plan whose data lives in this module. Loading the module replaces
 * window.fetch: proposal and object search requests are answered from the arrays here, and other
 * requests go on to the earlier fetch. A new proposal changes the array, so the next answer
 * contains it.
 */
import type { SpliceProposal } from '../../src/core/contracts/editing.ts';
import { SpliceProposalInput } from '../../src/core/contracts/editing.ts';
import { projectId } from '../../src/editing/editingFixtures.ts';
import { SpliceProposalsPanel } from '../../src/editing/proposals/SpliceProposalsPanel.tsx';

const planId = 'bbbbbbbb-0000-4000-8000-000000000001';
/**
 * Ids end in 00 to 23 while labels count from 1 to 24.
 */
const tubes = Array.from({ length: 24 }, (_, index) => ({
  id: `bbbbbbbb-0000-4000-8000-0000000001${String(index).padStart(2, '0')}`,
  label: `HK 1 Bahnhofstraße · ${index + 1}`,
}));
/**
 * makeProposal() reads tubes, so this has to stand below them.
 */
const proposals: SpliceProposal[] = [
  makeProposal(1, { state: 'OPEN', conflicts: ['EVS_POSITION_OR_TUBE_OCCUPIED'] }),
  makeProposal(2, { state: 'RESOLVED' }),
];

/** On a plan that lives on this page. */
export function Proposals() {
  return <SpliceProposalsPanel projectId={projectId} planId={planId} version={1} />;
}

/**
 * Taken before the replacement, or the function below would call itself without end.
 */
const { fetch } = window;
window.fetch = async (address, options) => {
  const path = String(address);
  if (path.includes('/splice-proposals/')) {
    // Runs before the answer is made, so the reply to a POST already lists the new proposal.
    if (options?.method === 'POST') addProposal(String(options.body));
    return Response.json({ items: proposals, total: proposals.length });
  }
  if (path.includes('/object-search/')) return Response.json({ items: tubes, total: 240 });
  return fetch(address, options);
};

function addProposal(body: string) {
  const { evsNumber, cassetteNumber, positionCode } = SpliceProposalInput.parse(JSON.parse(body));
  const place = { evsNumber, cassetteNumber, positionCode };
  // Newest first. With the two proposals above, the first added one gets number 3.
  proposals.unshift(makeProposal(proposals.length + 1, place));
}

/**
 * The given fields come last and win over the defaults. The number also picks the tube by index,
 * so number 1 gets the label ending in "· 2", and from 24 on the label is empty.
 */
function makeProposal(number: number, fields: Partial<SpliceProposal>): SpliceProposal {
  return {
    id: `cccccccc-0000-4000-8000-0000000000${String(number).padStart(2, '0')}`,
    state: 'OPEN',
    sourceLabel: tubes[number]?.label ?? '',
    evsNumber: 2,
    cassetteNumber: 1,
    positionCode: 'A',
    conflicts: [],
    ...fields,
  };
}
