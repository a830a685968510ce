import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { useSearchParams } from 'react-router';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import type { AnalysisJob, TopologyBranch } from '../../core/contracts/recognition.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE } from '../../core/ui/Pagination.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { AnalysisRunSelect } from '../workspace/AnalysisRunSelect.tsx';
import { DocumentWorkspace } from '../workspace/DocumentWorkspace.tsx';
import { ReviewRow } from '../workspace/ReviewRow.tsx';
import { useAnalysisRun } from '../workspace/useAnalysisRun.ts';
import { useDocumentFocus } from '../workspace/useDocumentFocus.ts';
import { useListWithOpen } from '../workspace/useListWithOpen.ts';
import { EvsQuality } from './EvsQuality.tsx';
import { filterByNode } from './filterByNode.ts';
import { readSourceRectFromUrl } from './readSourceRectFromUrl.ts';
import { topologyItemQuery } from './searchDecision.ts';
import { TopologyDetail } from './TopologyDetail.tsx';
import { TopologyFilters } from './TopologyFilters.tsx';
import { TopologyTree } from './TopologyTree.tsx';
import { nameInList, topologyReasonLabel, topologyStateLabel } from './topologyLabels.ts';
import { TOPOLOGY_SECTIONS, useTopologyList } from './useTopologyList.ts';
import './topology.css';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

/**
 * Shows the objects and connections that an analysis has derived from a document, and lets the office review them.
 * This doesn't change the network.
 */
export default function TopologyUI({ projectId, document }: Props) {
  const { t, locale } = useTexts();
  const [parameters] = useSearchParams();
  const [opened] = useState(() => ({
    edge: parameters.get('edge') || undefined,
    place: readSourceRectFromUrl(parameters),
    problem: parameters.get('reviewProblem') ?? '',
  }));
  const focus = useDocumentFocus(opened.place);
  const [selectedId, setSelectedId] = useState(opened.edge);
  const [isReviewing, setIsReviewing] = useState(false);
  const forms = useGuardedPart();

  // While an item is open, a newer analysis doesn't replace the current one.
  const choice = useAnalysisRun(projectId, document.id, { isHeld: selectedId !== undefined });
  const { runId } = choice;
  const list = useTopologyList(projectId, runId, opened.problem);
  const { query, page, turnTo, section, filterBy } = list;
  const selected = useTopologyItem(projectId, runId, selectedId);
  const rows = useListWithOpen(query, selected.data);
  const isListed = rows.data?.items.some(({ id }) => id === selectedId) ?? false;

  const loadedId = selected.data?.id;
  const showFirstSource = useEffectEvent(() => {
    const [first] = selected.data?.sources ?? [];
    // The link that opened the tab can name a place, which is shown instead of the item's first source.
    const isShown = loadedId === opened.edge && opened.place !== null;
    if (first && !isShown) focus.focus({ id: 'source', pageNumber: first.pageNumber, ...first.rectangle });
  });
  useEffect(() => {
    if (loadedId) showFirstSource();
  }, [loadedId]);

  function openNode(node: TopologyBranch) {
    setSelectedId(node.id);
    filterBy(filterByNode(node));
  }
  const stopReview = () => setIsReviewing(false);
  const describeRun = ({ algorithmVersion, createdAt }: AnalysisJob) =>
    `${algorithmVersion} · ${formatDateTime(createdAt, locale)}`;

  if (!choice.query.data) return <QueryState query={choice.query} />;
  const runSelect = (choice.runs.length > 1 || choice.query.data.total > PAGE_SIZE) && (
    <AnalysisRunSelect
      label={t('reference.selectAnalysis')}
      choice={choice}
      describe={describeRun}
      isDisabled={isReviewing}
      onChange={() => setSelectedId(undefined)}
    />
  );
  if (!runId) {
    return (
      <>
        {runSelect}
        <EmptyState />
      </>
    );
  }
  return (
    <>
      {runSelect}
      <DocumentWorkspace
        projectId={projectId}
        document={document}
        focus={focus}
        resultsLabel={t('topology.title')}
      >
        <ChoiceButtons
          label={t('topology.title')}
          items={TOPOLOGY_SECTIONS.map((value) => ({ value, label: t(`topology.sections.${value}`) }))}
          value={section}
          onChange={list.show}
          isDisabled={isReviewing}
        />
        <div className="topology-tools">
          <TopologyFilters list={list} isDisabled={isReviewing} />
          <TopologyTree tree={query.data?.tree ?? []} isDisabled={isReviewing} onSelect={openNode} />
          {isReviewing && <small>{t('documents.finishFirst')}</small>}
        </div>
        {section === 'evs' && query.data?.quality && <EvsQuality quality={query.data.quality} />}
        {selectedId && !isListed && <QueryState query={selected} />}
        <DirtyFlagContext value={forms.report}>
          <PagedList query={rows} page={page} onPage={turnTo} isHeld={isReviewing}>
            {(items) => (
              <div className="panel review-rows">
                {items.map((item) => {
                  const { title, type } = nameInList(item);
                  return (
                    <ReviewRow
                      key={item.id}
                      title={title}
                      note={[
                        type,
                        item.status && topologyStateLabel(item.status),
                        item.reason && topologyReasonLabel(item.reason),
                      ]
                        .filter(Boolean)
                        .join(' · ')}
                      state={item.category}
                      stateLabel={topologyStateLabel(item.category)}
                      isOpen={item.id === selectedId}
                      isDisabled={isReviewing}
                      onToggle={() => setSelectedId(item.id === selectedId ? undefined : item.id)}
                    >
                      {selected.data?.id === item.id ? (
                        <TopologyDetail
                          projectId={projectId}
                          jobId={runId}
                          item={selected.data}
                          isReviewing={isReviewing}
                          onReview={() => setIsReviewing(true)}
                          onCancel={() => forms.askBefore(stopReview)}
                          onDecided={stopReview}
                          onSource={focus.showSource}
                        />
                      ) : (
                        <QueryState query={selected} />
                      )}
                    </ReviewRow>
                  );
                })}
              </div>
            )}
          </PagedList>
        </DirtyFlagContext>
        {query.data && <p className="soft">{t('topology.counts', query.data.statistics)}</p>}
        <p className="soft">{t('topology.noApply')}</p>
      </DocumentWorkspace>
    </>
  );
}

function useTopologyItem(projectId: string, runId = 'none', itemId = 'none') {
  return useQuery({
    ...topologyItemQuery(projectId, runId, itemId),
    enabled: runId !== 'none' && itemId !== 'none',
  });
}
