import { useIsMutating } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { SharedReasonField } from '../../editing/reason/SharedReasonField.tsx';
import { useReason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { TabRow } from '../TabRow.tsx';
import { OwnerTab } from './OwnerTab.tsx';
import { ProposalList } from './ProposalList.tsx';
import { TaskList } from './TaskList.tsx';
import { SPLICE_PLANNING, SPLICE_PREVIEW } from './useProposalWrites.ts';

const tabs = ['Muffen', 'PoP', 'Vorschläge', 'Konflikte', 'Freigaben', 'Verlauf', 'Tasks'] as const;
type Tab = (typeof tabs)[number];

/** The office's part of splice planning: from the proposals of an applied import to the finished splices. */
export function OfficePlanning({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [parameters, setParameters] = useSearchParams();
  const tab = tabs.find((name) => name === parameters.get('part')) ?? 'Muffen';
  const [search, setSearch] = useSearchParamState('search');
  const reason = useReason(`splice-planning/${projectId}`);
  const isBusy = useIsMutating({ mutationKey: [SPLICE_PLANNING] }) > 0;
  const isAsking = useIsMutating({ mutationKey: [SPLICE_PREVIEW] }) > 0;

  /**
   * Opens a tab with its search and page reset. Keeps the parameters of the project audit, which also shows this
   * panel.
   */
  function open(part: Tab) {
    const kept = [...parameters].filter(([name]) => ['tab', 'source', 'run'].includes(name));
    setParameters([...kept, ['part', part]]);
  }

  return (
    <>
      <TabRow
        items={tabs.map((value) => ({ value, label: t(`planning.tabs.${value}`) }))}
        value={tab}
        onChange={open}
        isDisabled={isBusy}
        isAsking={isAsking}
      />
      {tab !== 'Tasks' && tab !== 'Verlauf' && (
        <div className="decision-tools">
          <DebouncedSearchField key={tab} value={search} onChange={setSearch} />
          <SharedReasonField reason={reason} />
        </div>
      )}
      {showTab()}
    </>
  );

  function showTab() {
    switch (tab) {
      case 'Muffen':
      case 'PoP':
      case 'Freigaben':
        return (
          <OwnerTab
            projectId={projectId}
            lists={tab === 'PoP' ? 'evs' : 'plans'}
            reason={reason}
            onGenerated={() => open('Vorschläge')}
          />
        );
      case 'Vorschläge':
      case 'Konflikte':
        return (
          <ProposalList
            key={tab}
            projectId={projectId}
            isAboutConflicts={tab === 'Konflikte'}
            reason={reason}
          />
        );
      case 'Verlauf':
        return <HistoryPanel projectId={projectId} />;
      case 'Tasks':
        return <TaskList projectId={projectId} />;
    }
  }
}
