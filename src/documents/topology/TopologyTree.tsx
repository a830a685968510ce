import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import type { TopologyBranch } from '../../core/contracts/recognition.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { topologyTitle } from './topologyLabels.ts';

interface Props {
  readonly tree: readonly TopologyBranch[];
  readonly isDisabled: boolean;
  readonly onSelect: (node: TopologyBranch) => void;
}

/** Shows the objects as a tree, each with the objects that it contains according to the document. */
export function TopologyTree({ tree, isDisabled, onSelect }: Props) {
  const { t } = useTexts();
  return (
    <CollapsibleSection title={t('topology.tree')} onDemand>
      <fieldset disabled={isDisabled} aria-label={t('topology.tree')}>
        <Branches nodes={tree} onSelect={onSelect} />
      </fieldset>
      <p className="soft">{t('topology.forest')}</p>
    </CollapsibleSection>
  );
}

interface BranchesProps {
  readonly nodes: readonly TopologyBranch[];
  readonly onSelect: (node: TopologyBranch) => void;
}

function Branches({ nodes, onSelect }: BranchesProps) {
  const [count, watchEnd] = useInfiniteScroll('');
  return (
    <ul className="derived-tree">
      {nodes.slice(0, count).map((node) => (
        <Branch key={node.id} node={node} onSelect={onSelect} />
      ))}
      {count < nodes.length && <li ref={watchEnd} />}
    </ul>
  );
}

/** Renders the objects below it only while it is expanded, since a large plan contains thousands. */
function Branch({ node, onSelect }: { readonly node: TopologyBranch } & Pick<BranchesProps, 'onSelect'>) {
  const [isOpen, setIsOpen] = useState(false);
  const title = topologyTitle(node);
  return (
    <li>
      {node.children.length > 0 && (
        <button
          type="button"
          className="icon"
          aria-expanded={isOpen}
          aria-label={`${title}: ${node.children.length}`}
          onClick={() => setIsOpen(!isOpen)}
        >
          <ChevronRight size={20} aria-hidden />
        </button>
      )}
      <button type="button" className="node" onClick={() => onSelect(node)}>
        {title}
      </button>
      {isOpen && <Branches nodes={node.children} onSelect={onSelect} />}
    </li>
  );
}
