import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import { FactList } from '../../../core/ui/FactList.tsx';
import { ProgressBar } from '../../../core/ui/ProgressBar.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import type { TopologyLayoutNode, TopologyNode } from '../TopologyModel.ts';
import { nodeRoute, nodeSpliceRoute } from './nodeRoutes.ts';

interface Props {
  readonly projectId: string;
  readonly node: TopologyNode;
  /** The nodes from the POP to this one. */
  readonly chain: readonly TopologyLayoutNode[];
  readonly onSelectNode: (nodeId: string) => void;
}

/** Shows a node's progress and the nodes between it and the POP, and links to its pages. */
export function NodeOverview({ projectId, node, chain, onSelectNode }: Props) {
  const { t } = useTexts();
  const { kind, progressPercent, plannedCassettes, installedCassettes = 0, checklist, housingType } = node;
  const { spliceTotal = 0, spliceCompleted = 0 } = node;
  const splicePath = nodeSpliceRoute(projectId, node);
  const done = checklist.filter(({ completed }) => completed).length;
  return (
    <>
      {progressPercent !== null && <ProgressBar label={t('workProgress')} value={progressPercent} />}
      <FactList
        facts={[
          [
            t('screenNav.kvzTiles.cassettes'),
            kind === 'KVZ' && plannedCassettes ? `${installedCassettes}/${plannedCassettes}` : null,
          ],
          [t('reziz.splicingProgress'), kind === 'KVZ' ? null : `${spliceCompleted}/${spliceTotal}`],
          [t('topologyCad.tabs.checklist'), checklist.length > 0 ? `${done}/${checklist.length}` : null],
          [t('topologyCad.housingType'), housingType],
        ]}
      />
      {chain.length > 1 && (
        <div>
          <h3>{t('topologyCad.routeFromPop')}</h3>
          <ol className="node-chain">
            {chain.map(({ id, label }, index) => (
              <li key={id}>
                {index > 0 && <ArrowRight size={16} aria-hidden />}
                <button
                  type="button"
                  aria-current={id === node.id || undefined}
                  onClick={() => onSelectNode(id)}
                >
                  {label}
                </button>
              </li>
            ))}
          </ol>
        </div>
      )}
      <div className="actions">
        <Link className="button primary" to={nodeRoute(projectId, node)}>
          {t('topologyCad.openObject')}
        </Link>
        {splicePath && (
          <Link className="button" to={splicePath}>
            {t('topologyCad.openSpliceMap')}
          </Link>
        )}
        <Link className="button" to={`/projects/${projectId}/map`}>
          {t('topologyCad.openProjectMap')}
        </Link>
      </div>
    </>
  );
}
