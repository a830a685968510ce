/*
 * Looks up nodes and cables while the user types, and hands the chosen node's id to the parent.
 * Both kinds of hit are brought into one shape, in which id identifies the list entry and nodeId
 * is the node to go to.
 */
import { useState } from 'react';
import { isMarkOf } from '../../core/display/formatCableMark.ts';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { findNodes } from './findNodes.ts';
import type { TopologyLayout } from './TopologyModel.ts';

interface Props {
  readonly layout: TopologyLayout;
  readonly onChoose: (nodeId: string) => void;
}

/** Searches for nodes by name or address, and for cables by their mark. Choosing a cable leads to its far end. */
export function TopologySearch({ layout, onChoose }: Props) {
  const { t } = useTexts();
  const [text, setText] = useState('');
  // Nodes come first, so Enter prefers a node when the text also matches a cable. For a node, id
  // and nodeId are the same; for a cable, id is the cable's own.
  const hits = [
    ...findNodes(layout.nodes, text).map((node) => ({ ...node, nodeId: node.id })),
    ...findMarkedCables(layout, text),
  ];
  function choose(nodeId: string) {
    onChoose(nodeId);
    setText('');
  }
  return (
    <div className="topology-search">
      <SearchField
        label={t('topologyCad.searchPlaceholder')}
        value={text}
        onChange={setText}
        onEnter={() => hits[0] && choose(hits[0].nodeId)}
      />
      {hits.length > 0 && (
        <ul>
          {hits.map(({ id, nodeId, label, address }) => (
            <li key={id}>
              <button type="button" onClick={() => choose(nodeId)}>
                <b>{label}</b>
                {address && <small>{address}</small>}
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}

function findMarkedCables({ edges, nodeById }: TopologyLayout, text: string) {
  return edges
    .filter(({ id }) => isMarkOf(text, id))
    .map(({ id, label, sourceNodeId, targetNodeId }) => {
      // An end without a node in the map is left out, so the line below the label can name two
      // ends, one or none.
      const ends = [sourceNodeId, targetNodeId].flatMap((end) => nodeById.get(end)?.label ?? []);
      return { id, nodeId: targetNodeId, label, address: ends.join(' – ') };
    });
}
