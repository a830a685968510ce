/*
 * Checks positions, cable paths, bounds and highlighting on whole layouts, with networks written
 * as short cable lists such as "P-K1 M1-K1". `draw` turns such a text into nodes and cables and
 * runs `layoutTopology`; `places` and `highlight` reduce the result to small values that fit in a
 * table row. The expected coordinates are absolute, so a change to a card size, gap or margin
 * shifts many of them at once. Cards here are 226 by 86, columns are 394 apart and rows 118.
 */
import { describe, expect, it } from 'vitest';
import { layoutTopology } from './layoutTopology.ts';
import type { TopologyEdge, TopologyLayout, TopologyNode, TopologyNodeKind } from './TopologyModel.ts';
import { topologyHighlight } from './topologyHighlight.ts';

describe('nodes without cables', () => {
  it('draws nothing if there are no nodes at all', () => {
    const layout = layoutTopology([], []);
    expect(layout).toMatchObject({ nodes: [], edges: [], orphanZone: null });
    expect(layout.bounds).toEqual({ minX: 0, minY: 0, maxX: 640, maxY: 360, width: 640, height: 360 });
  });

  it('are placed in a separate area', () => {
    const layout = draw('P');
    // The area starts at the margin of 48, and its header takes 44, so the card is at 92.
    expect(places(layout)).toEqual({ P: [48, 92] });
    expect(layout.orphanZone).toEqual({ y: 48, height: 154 });
    // The card ends at 48 + 226 = 274 and the area at 48 + 154 = 202; a margin of 48 gives 322 and
    // 250. Only width and height are raised to the minimum size.
    expect(layout.bounds).toMatchObject({ maxX: 322, maxY: 250, width: 640, height: 360 });
    expect(layout.parentMap.size + layout.childrenMap.size).toBe(0);
    expect(highlight(layout, 'P')).toEqual({ nodes: 'P', edges: '', path: 'P' });
  });

  it('are sorted by kind and label, below the nodes with cables', () => {
    const layout = draw('P M10 M9 K10 K9 Q', 'Q-K1');
    expect(layout.orphanNodes.map(({ id }) => id)).toEqual(['K9', 'K10', 'M9', 'M10', 'P']);
    // Q ends at 48 + 86 = 134, and a gap of 72 puts the area at 206. The network has two columns,
    // so a row holds two cards, and M9 starts the second row.
    expect(places(layout)).toMatchObject({ Q: [48, 48], K9: [48, 250], K10: [306, 250], M9: [48, 368] });
    // Five cards need three rows: the header, two row steps, the last card and the padding below
    // it.
    expect(layout.orphanZone).toEqual({ y: 206, height: 44 + 2 * 118 + 86 + 24 });
  });
});

describe('the layout of nodes', () => {
  // In the last case the parents are at 48 and 166, so K1 gets their mean, 107. In the case before
  // it, K3 precedes K1 and K2 because its parent M1 is in row 0 and theirs, M2, in row 1.
  it.each<[name: string, cables: string, Record<string, [number, number]>]>([
    [
      'places the cabinets of a POP in the next column',
      'P-K1 P-K2',
      { P: [48, 48], K1: [442, 48], K2: [442, 166] },
    ],
    ['sorts names in numeric order', 'P-K10 P-K9', { P: [48, 48], K9: [442, 48], K10: [442, 166] }],
    [
      'places cabinets that are only connected to each other from the third column on',
      'K2-K1',
      { K1: [836, 48], K2: [1230, 48] },
    ],
    ['places a closure without a POP in the second column', 'K1-M1', { M1: [442, 48], K1: [836, 48] }],
    [
      'keeps the cabinets of a closure in one column, even if a loop connects them',
      'K1-K2 P-M1 M1-K1 M1-K2',
      { P: [48, 48], M1: [442, 48], K1: [836, 48], K2: [836, 166] },
    ],
    [
      'sorts a column by its parents, and places nodes at their height',
      'P-M1 P-M2 M2-K1 M2-K2 M1-K3',
      { P: [48, 48], M1: [442, 48], M2: [442, 166], K3: [836, 48], K1: [836, 166], K2: [836, 284] },
    ],
    [
      'places a node between its two parents',
      'P-M1 P-M2 M1-K1 M2-K1',
      { P: [48, 48], M1: [442, 48], M2: [442, 166], K1: [836, 107] },
    ],
  ])('%s', (_name, cables, expected) => {
    expect(places(draw('', cables))).toEqual(expected);
  });

  it('treats no cabinet as the parent of another one in the same column', () => {
    // K1 and K2 are both in the column after M1, so the loop between them must not show up in
    // either map.
    const { parentMap, childrenMap } = draw('', 'K1-K2 P-M1 M1-K1 M1-K2');
    expect(Object.fromEntries(parentMap)).toEqual({ P: [], M1: ['P'], K1: ['M1'], K2: ['M1'] });
    expect(Object.fromEntries(childrenMap)).toEqual({ P: ['M1'], M1: ['K1', 'K2'], K1: [], K2: [] });
  });
});

describe('the layout of cables', () => {
  // `index` selects the cable by its place in the list. The middle of a card in the top row is 48
  // + 43 = 91, and two cables leave P at 86 and 96, 5 above and below it. The first one then has
  // only 5 units of height for its two corners, so their radius shrinks from 14 to 2.5.
  it.each<[name: string, cables: string, index: number, path: string, label: [number, number]]>([
    [
      'bends the first of two cables at a card, even with little space',
      'P-K1 P-K2',
      0,
      'M 274.0 86.0 L 341.5 86.0 Q 344.0 86.0 344.0 88.5 L 344.0 88.5 Q 344.0 91.0 346.5 91.0 L 442.0 91.0',
      [344, 81],
    ],
    [
      'bends the second of two cables at a card',
      'P-K1 P-K2',
      1,
      'M 274.0 96.0 L 344.0 96.0 Q 358.0 96.0 358.0 110.0 L 358.0 195.0 Q 358.0 209.0 372.0 209.0 L 442.0 209.0',
      [358, 145],
    ],
    [
      'draws a bracket between two cards of a column',
      'P-M1 P-M2 M2-M1',
      2,
      'M 668.0 91.0 L 744.0 91.0 Q 760.0 91.0 760.0 107.0 L 760.0 193.0 Q 760.0 209.0 744.0 209.0 L 668.0 209.0',
      [770, 150],
    ],
    [
      'moves the first of two cables between the same cards up',
      'P-K1 K1-P',
      0,
      'M 274.0 86.0 L 442.0 84.0',
      [336, 70],
    ],
    [
      'moves the second of two cables between the same cards down',
      'P-K1 K1-P',
      1,
      'M 274.0 96.0 L 442.0 98.0',
      [366, 96],
    ],
  ])('%s', (_name, cables, index, path, [labelX, labelY]) => {
    expect(draw('', cables).edges[index]).toMatchObject({ path, labelX, labelY });
  });

  // In the second case the bracket and its text reach to 880, beyond the cards' edge at 668, which
  // gives 928 with the margin.
  it.each([
    ['P-K1 P-K2', { maxX: 716, maxY: 300, width: 716, height: 360 }],
    ['P-M1 P-M2 M1-M2', { maxX: 928, maxY: 300 }],
  ])('leaves a margin around %s', (cables, bounds) => {
    expect(draw('', cables).bounds).toMatchObject(bounds);
  });

  it('directs each cable away from the POP and determines its type', () => {
    // `edge` sets `isLoop` and `isTransit` to false, so the true values expected below can only
    // come from the layout.
    const [toPop, transit, loop] = draw('', 'M1-P M2-M1 K1-K2 M2-K1 M2-K2').edges;
    // The ends as given stay in `sourceId` and `targetId`; only the node ids of the drawing are
    // turned around.
    expect(toPop).toMatchObject({ sourceNodeId: 'P', targetNodeId: 'M1', sourceId: 'M1', targetId: 'P' });
    expect(transit).toMatchObject({ sourceNodeId: 'M1', isTransit: true, isLoop: false });
    expect(loop).toMatchObject({ sourceNodeId: 'K1', isTransit: false, isLoop: true });
  });
});

it('omits nodes and cables without an id, duplicates, and cables that lead nowhere', () => {
  const nodes = [node('P'), { ...node('P'), label: 'again' }, { ...node('K1'), id: '' }, node('K2')];
  const cable = edge('P-K2', 'one');
  // In this order: a repeated id, an empty id, an end that doesn't exist, and a cable from a node
  // to itself.
  const wrong = [edge('P-K2', 'one'), edge('P-K2', ''), edge('P-K9', 'two'), edge('P-P', 'three')];
  const layout = layoutTopology(nodes, [cable, ...wrong]);
  // The label "P" instead of "again" shows that the first node with an id wins.
  expect(layout.nodes.map(({ label }) => label)).toEqual(['P', 'K2']);
  expect(layout.edges.map(({ id }) => id)).toEqual(['one']);
});

describe('topologyHighlight', () => {
  // M2-K1 occurs twice so that parallel cables are covered, and K3-K4-K5 is a chain of loops that
  // starts at a cabinet of M1.
  const ring = 'P-M1 M1-M2 M2-K1 M2-K2 M1-K3 K3-K4 K4-K5 P-K6 M2-K1';
  // A closure takes in whole chains of loops: from M1 they lead over K1 and K2 to K4, but M2 stays
  // out although it feeds those cabinets. A cabinet only adds the loops that touch it, so K4
  // brings in K5.
  it.each([
    ['P-K1 P-K2', 'K2', { nodes: 'K2 P', edges: 'P-K2', path: 'P K2' }],
    ['P-K1 P-K2', 'P', { nodes: 'K1 K2 P', edges: 'P-K1 P-K2', path: 'P' }],
    [ring, 'K1', { nodes: 'K1 M1 M2 P', edges: 'M1-M2 M2-K1 M2-K1 P-M1', path: 'P M1 M2 K1' }],
    [ring, 'K4', { nodes: 'K3 K4 K5 M1 P', edges: 'K3-K4 K4-K5 M1-K3 P-M1', path: 'P M1 K3 K4' }],
    [ring, 'M2', { nodes: 'K1 K2 M1 M2 P', edges: 'M1-M2 M2-K1 M2-K1 M2-K2 P-M1', path: 'P M1 M2' }],
    [ring, 'P', { nodes: 'K6 M1 P', edges: 'P-K6 P-M1', path: 'P' }],
    [
      'P-M1 P-M2 M1-K1 K3-K4 K2-K3 K1-K2 M2-K2 M2-K3 M2-K4',
      'M1',
      { nodes: 'K1 K2 K3 K4 M1 P', edges: 'K1-K2 K2-K3 K3-K4 M1-K1 P-M1', path: 'P M1' },
    ],
    ['P-K1', 'nobody', { nodes: '', edges: '', path: '' }],
  ])('finds in %s everything that belongs to %s', (cables, selected, expected) => {
    expect(highlight(draw('', cables), selected)).toEqual(expected);
  });
});

/**
 * Lays out a network. `alone` names nodes without cables, `cables` lists cables like "P-K1". The first letter of a
 * name is the node's kind.
 */
function draw(alone: string, cables = ''): TopologyLayout {
  // The set creates a node once even if several cables name it. Nodes keep the order of their
  // first mention, so a sorted result is the work of the layout.
  const names = new Set([...words(alone), ...words(cables).flatMap((cable) => cable.split('-'))]);
  // The index keeps the ids of parallel cables apart, for example "M2-K1#2" and "M2-K1#8". With
  // equal ids, the second would be dropped as a duplicate.
  return layoutTopology(
    [...names].map(node),
    words(cables).map((cable, index) => edge(cable, `${cable}#${index}`)),
  );
}

function words(text: string): string[] {
  // Splitting an empty text gives one empty string, which would otherwise become a node without a
  // name.
  return text.split(' ').filter(Boolean);
}

const KINDS: Readonly<Record<string, TopologyNodeKind>> = { K: 'KVZ', M: 'MUFFE' };

function kindOf(name: string): TopologyNodeKind {
  // Every letter except K and M means a POP, so a test can have a second one, such as Q.
  return KINDS[name.charAt(0)] ?? 'POP';
}

function node(name: string): TopologyNode {
  return {
    id: name,
    kind: kindOf(name),
    label: name,
    address: '',
    rawStatus: '',
    status: 'NOT_STARTED',
    progressPercent: null,
    checklist: [],
    evsNumbers: [],
  };
}

function edge(cable: string, id: string): TopologyEdge {
  const [sourceId = '', targetId = ''] = cable.split('-');
  // Sorting makes the direction irrelevant: "M1-K1" and "K1-M1" both give "KVZ,MUFFE".
  const kinds = [kindOf(sourceId), kindOf(targetId)].sort().join();
  const type =
    kinds === 'KVZ,KVZ' ? 'KVZ_TO_KVZ' : kinds === 'MUFFE,MUFFE' ? 'MUFFE_TO_MUFFE' : 'MUFFE_TO_KVZ';
  return {
    id,
    type,
    sourceId,
    targetId,
    label: cable,
    mark: '',
    rezizCount: null,
    cableColor: null,
    lengthMeters: null,
    isLoop: false,
    isTransit: false,
    markers: [],
  };
}

function places({ nodes }: TopologyLayout) {
  return Object.fromEntries(nodes.map(({ id, x, y }) => [id, [x, y]]));
}

function highlight(layout: TopologyLayout, selectedId: string) {
  const { nodeIds, edgeIds, pathToPopIds } = topologyHighlight(layout, selectedId);
  // Removes the index that `draw` appended, so parallel cables appear as the same name twice.
  const cables = [...edgeIds].map((id) => id.replace(/#.*/, ''));
  return {
    nodes: [...nodeIds].sort().join(' '),
    edges: cables.sort().join(' '),
    path: pathToPopIds.join(' '),
  };
}
