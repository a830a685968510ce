import { useState } from 'react';
import { SearchField } from '../../core/ui/SearchField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { findNodes } from './findNodes.ts';
import type { TopologyNode } from './TopologyModel.ts';

interface Props {
  readonly nodes: readonly TopologyNode[];
  readonly onChoose: (nodeId: string) => void;
}

/** Finds a place in the drawing by name or address. */
export function TopologySearch({ nodes, onChoose }: Props) {
  const { t } = useTexts();
  const [text, setText] = useState('');
  const hits = findNodes(nodes, text);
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
        onEnter={() => hits[0] && choose(hits[0].id)}
      />
      {hits.length > 0 && (
        <ul>
          {hits.map(({ id, label, address }) => (
            <li key={id}>
              <button type="button" onClick={() => choose(id)}>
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
