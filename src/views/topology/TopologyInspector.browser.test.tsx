/*
 * Renders the inspector for one node of a small fixed network and checks its texts, buttons and
 * links. In this network P1 leads to M1 and from there to K1 and K2, which a loop connects; K3 and
 * K4 are joined only to each other, and P2 has no cable. `inspect` returns `show`, which changes
 * the node within the same rendering, so tests can see which state survives the change. The EVS
 * panels are built by hand, and only the second one of P1 is in use.
 */
import { MemoryRouter } from 'react-router';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { defaultEvsSlots } from './defaultEvsSlots.ts';
import { layoutTopology } from './layoutTopology.ts';
import { TopologyInspector } from './TopologyInspector.tsx';
import type { EvsPanel, EvsSlotAssignment, TopologyEdge, TopologyNode } from './TopologyModel.ts';
import { topologyHighlight } from './topologyHighlight.ts';

const button = (name: string | RegExp) => page.getByRole('button', { name });
const tab = (name: string) => page.getByRole('tab', { name });
const slot = (name: string) => page.getByRole('region', { name: 'Knoteninspektor' }).getByTitle(name);

// The choice depends on `relatedNodeIds`. K1 is among them in EVS 2 of P1, so only that one is
// offered. K2 occurs only in `relatedLabels`, which doesn't count, so it gets both panels of its
// POP. For K3 the names include the POP, since two panels have the number 1.
it.each([
  ['the EVS of a POP', 'P1', ['EVS 1', 'EVS 2']],
  ['a single EVS for a POP without splices', 'P2', ['EVS 1']],
  ['the EVS that feed a cabinet', 'K1', ['EVS 2']],
  ['the EVS of the POP for a cabinet that none of them feeds', 'K2', ['EVS 1', 'EVS 2']],
  ['all EVS for a cabinet without a POP', 'K3', ['EVS 1 · P1', 'EVS 2 · P1', 'EVS 1 · P2']],
])('offers %s', async (_what, nodeId, names) => {
  inspect(nodeId);
  await tab('EVS-Raster').click();
  const choice = page.getByRole('group', { name: 'EVS-Panel auswählen' });
  await expect.element(choice).toBeVisible();
  expect(
    choice
      .getByRole('button')
      .elements()
      .map((element) => element.textContent),
  ).toEqual(names);
});

it('shows how an EVS position is used, until the user selects it again or selects another node', async () => {
  const { show } = inspect('K1');
  await tab('EVS-Raster').click();
  await expect.element(page.getByText('Konflikt (1)')).toBeVisible();
  // The title names only the first three of the five related labels. The visible text shortens
  // further: `(+1)` stands for the second assignment.
  const taken = slot('HK 1 · HK-Bd 3 (M1, K1, K2) | HK 2 · HK-Bd 4');
  await expect.element(taken).toHaveTextContent('Pos A (1–12)KonfliktHK 1 · HK-Bd 3 (+1)');
  // Marked because an assignment of this position relates to K1, the node being inspected. The
  // reserve below relates to no node.
  await expect.element(taken).toHaveAttribute('aria-current', 'true');
  await expect.element(slot('RESERVE · VK 2 · HK-Bd 9')).not.toHaveAttribute('aria-current');

  const detail = page.getByRole('status');
  await taken.click();
  await expect.element(detail).toHaveTextContent('EVS 2 · Kassette 1 · Pos A (1–12)');
  // The detail names four of the five labels, one more than the title. `HK 2` has no related
  // labels and therefore no arrow.
  await expect.element(detail).toHaveTextContent('HK 1 · HK-Bd 3 (12F) → M1, K1, K2, K3HK 2 · HK-Bd 4 (12F)');
  await taken.click();
  await expect.element(detail).not.toBeInTheDocument();

  await slot('RESERVE · VK 2 · HK-Bd 9').click();
  await expect.element(detail).toHaveTextContent('RESERVE: VK 2 · HK-Bd 9 (für später)');
  // The two kinds of state differ: the selected position is dropped with the node, while the open
  // tab remains.
  show('M1');
  await expect.element(detail).not.toBeInTheDocument();
  await expect.element(tab('EVS-Raster')).toHaveAttribute('aria-selected', 'true');
});

it('leads to the nodes between the POP and the selected one, and to the pages of the object', async () => {
  const { onSelectNode, show } = inspect('K1');
  await expect.element(button('K1')).toHaveAttribute('aria-current', 'true');
  await button('M1').click();
  expect(onSelectNode).toHaveBeenCalledWith('M1');
  expect(links()).toEqual(['/projects/p/kvz/K1', '/projects/p/map']);

  // The POP is the start of the route, so the section that leads there from the POP is left out.
  // In return, a POP has a link to its splice plan.
  show('P1');
  await expect.element(page.getByText('Trasse ab PoP')).not.toBeInTheDocument();
  await expect.element(page.getByText('0/0')).toBeVisible();
  expect(links()).toEqual(['/projects/p/pops/P1', '/projects/p/pops/P1/splice-plan', '/projects/p/map']);
});

it('lists a loop among the outgoing cables at both of its ends', async () => {
  const { show, onSelectNode } = inspect('K1');
  await tab('Kabel').click();
  const loop = () => page.getByRole('listitem').filter({ hasText: 'Kabel-Loop' });
  // Lengths lose trailing zeros and get a decimal comma: `120.50` becomes `120,5 m`. The marker of
  // side B is null and isn't shown.
  await expect.element(loop()).toHaveTextContent('K1-K2144F · 120,5 mKabel-LoopA: 10,25 mNach: K2');
  await expect.element(button('Von: M1')).toBeVisible();
  // The loop is stored from K1 to K2. Seen from K2, it still has to name the other end as its
  // destination, not K2 itself.
  show('K2');
  await expect.element(loop()).toHaveTextContent('Nach: K1');
  await button('Nach: K1').click();
  expect(onSelectNode).toHaveBeenCalledWith('K1');
});

it('shows which checklist items are done, and which changes the server hasn’t confirmed yet', async () => {
  inspect('K1');
  await tab('Checkliste').click();
  const items = page.getByRole('listitem');
  // Both items are shown by their `labelFallback`. The first is done on the device but still
  // pending, so it carries both remarks.
  await expect.element(items.nth(0)).toHaveTextContent('Rohre · ErledigtAusstehend');
  await expect.element(items.nth(1)).toHaveTextContent('Sockel · Offen');
  expect(links()).toEqual(['/projects/p/kvz/K1/checklist']);
});

const kinds = { P: 'POP', M: 'MUFFE', K: 'KVZ' } as const;

/**
 * The first letter of the id decides the kind: P, M, and K for anything else.
 */
function node(id: string): TopologyNode {
  return {
    id,
    kind: kinds[id.startsWith('P') ? 'P' : id.startsWith('M') ? 'M' : 'K'],
    label: id,
    address: '',
    rawStatus: 'IN_PROGRESS',
    status: 'IN_PROGRESS',
    progressPercent: null,
    evsNumbers: [],
    checklist: [
      { code: 'A', labelKey: 'nowhere.A', labelFallback: 'Rohre', completed: true, pending: true },
      { code: 'B', labelKey: 'nowhere.B', labelFallback: 'Sockel', completed: false, pending: false },
    ],
  };
}

/**
 * The id is made of both ends, so `cable('P1', 'M1')` gets `P1-M1`, the `cableId` that the
 * assignment below refers to. `facts` come last and replace the defaults.
 */
function cable(sourceId: string, targetId: string, facts: Partial<TopologyEdge> = {}): TopologyEdge {
  return {
    id: `${sourceId}-${targetId}`,
    label: `${sourceId}-${targetId}`,
    mark: '',
    type: 'MUFFE_TO_KVZ',
    sourceId,
    targetId,
    rezizCount: null,
    cableColor: null,
    lengthMeters: null,
    isLoop: false,
    isTransit: false,
    markers: [],
    ...facts,
  };
}

const loop = cable('K1', 'K2', {
  type: 'KVZ_TO_KVZ',
  rezizCount: 144,
  lengthMeters: '120.50',
  markers: [
    { side: 'A', marker: '10.25' },
    { side: 'B', marker: null },
  ],
});
const layout = layoutTopology(['P1', 'P2', 'M1', 'K1', 'K2', 'K3', 'K4'].map(node), [
  cable('P1', 'M1'),
  cable('M1', 'K1'),
  cable('M1', 'K2'),
  loop,
  cable('K3', 'K4'),
]);

/**
 * Ids and labels differ on purpose of the tests: K2 to K4 are only labels, and there are more
 * labels than the inspector displays at once.
 */
const assignment: EvsSlotAssignment = {
  id: '1',
  cableId: 'P1-M1',
  cableLabel: 'HK 1',
  sourceTube: 3,
  fibers: 12,
  completed: false,
  relatedNodeIds: ['P1', 'M1', 'K1'],
  relatedLabels: ['M1', 'K1', 'K2', 'K3', 'K4'],
};
const second = {
  ...assignment,
  id: '2',
  cableLabel: 'HK 2',
  sourceTube: 4,
  relatedNodeIds: [],
  relatedLabels: [],
};

/**
 * The counts aren't derived from the slots. Whoever passes other slots has to pass the counts that
 * a test reads as well, as with `conflictCount` below.
 */
function panel(popId: string, number: number, facts: Partial<EvsPanel> = {}): EvsPanel {
  const counts = { occupiedCount: 0, reserveCount: 0, freeCount: 6, conflictCount: 0 };
  return {
    key: `${popId}:${number}`,
    number,
    popId,
    popLabel: popId,
    slots: defaultEvsSlots(),
    ...counts,
    ...facts,
  };
}

/**
 * The order is kept: the first position gets the conflict, the next one the reserve, and the rest
 * stay free. The conditions below leave out a position that doesn't exist.
 */
const [first, next, ...free] = defaultEvsSlots();
const evsPanels = [
  panel('P1', 1),
  panel('P1', 2, {
    conflictCount: 1,
    slots: [
      ...(first ? [{ ...first, status: 'CONFLICT' as const, assignments: [assignment, second] }] : []),
      ...(next
        ? [
            {
              ...next,
              status: 'RESERVE' as const,
              reserves: [{ cableId: null, cableLabel: 'VK 2', tubeNumber: 9, note: 'für später' }],
            },
          ]
        : []),
      ...free,
    ],
  }),
  panel('P2', 1),
];

/**
 * Computes the highlight anew for each id, so it fits the node on display. An id that isn't in the
 * layout renders only the empty router.
 */
function inspect(nodeId: string) {
  const onSelectNode = vi.fn();
  const inspectorOf = (id: string) => {
    const selected = layout.nodeById.get(id);
    return (
      <MemoryRouter>
        {selected && (
          <TopologyInspector
            projectId="p"
            node={selected}
            nodeById={layout.nodeById}
            edges={layout.edges}
            highlight={topologyHighlight(layout, id)}
            evsPanels={evsPanels}
            onSelectNode={onSelectNode}
            onClose={() => {}}
          />
        )}
      </MemoryRouter>
    );
  };
  const showNext = renderForTest(inspectorOf(nodeId));
  return { onSelectNode, show: (id: string) => showNext(inspectorOf(id)) };
}

function links() {
  return page
    .getByRole('link')
    .elements()
    .map((link) => link.getAttribute('href'));
}
