import { useIsMutating } from '@tanstack/react-query';
import { useSearchParams } from 'react-router';
import { FINDING_KINDS } from '../../core/contracts/projectAudit.ts';
import { HistoryPanel } from '../../editing/history/HistoryPanel.tsx';
import { useReason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import PlanningUI from '../planning/PlanningUI.tsx';
import { TabRow } from '../TabRow.tsx';
import './audit.css';
import { AuditOverview } from './AuditOverview.tsx';
import type { InventoryKind } from './auditPaths.ts';
import { FindingList } from './FindingList.tsx';
import { InventoryList } from './InventoryList.tsx';
import { PROJECT_AUDIT, useAuditBatch } from './useAuditBatch.ts';

const inventoryKinds = {
  schachts: 'Schacht',
  muffen: 'Muffe',
  kvz: 'Kvz',
  cables: 'CableConnection',
  evs: 'Evs',
} as const satisfies Readonly<Record<string, InventoryKind>>;

const inventoryTabs = ['schachts', 'muffen', 'kvz', 'cables', 'evs'] as const;
const tabs = ['overview', ...inventoryTabs, 'proposals', ...FINDING_KINDS, 'history'] as const;

/** The project audit: shows which parts of the network are proven by documents and records, and which aren't. */
export default function ProjectAuditUI({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [parameters, setParameters] = useSearchParams();
  const tab = tabs.find((name) => name === parameters.get('tab')) ?? 'overview';
  const reason = useReason(`project-audit/${projectId}`);
  const batch = useAuditBatch(projectId);
  const isBusy = useIsMutating({ mutationKey: [PROJECT_AUDIT] }) > 0;

  /** Opens a tab. Keeps the chosen import in the address, and resets everything else. */
  function open(next: (typeof tabs)[number]) {
    const kept = [...parameters].filter(([name]) => name === 'source' || name === 'run');
    setParameters([...kept, ['tab', next]]);
  }

  return (
    <>
      <div>
        <h2>{t('projectAudit.title')}</h2>
        <p className="soft">{t('projectAudit.caution')}</p>
      </div>
      <TabRow
        items={tabs.map((value) => ({ value, label: t(`projectAudit.tabs.${value}`) }))}
        value={tab}
        onChange={open}
        isDisabled={isBusy}
      />
      {showTab()}
    </>
  );

  function showTab() {
    switch (tab) {
      case 'overview':
        return <AuditOverview projectId={projectId} batch={batch} reason={reason} />;
      case 'proposals':
        return <PlanningUI projectId={projectId} admin />;
      case 'history':
        return <HistoryPanel projectId={projectId} />;
      case 'conflicts':
      case 'missing':
      case 'open':
        return (
          <FindingList
            key={tab}
            projectId={projectId}
            kind={tab}
            isSourceFixed={batch.isReady}
            reason={reason}
          />
        );
      default:
        return <InventoryList key={tab} projectId={projectId} kind={inventoryKinds[tab]} />;
    }
  }
}
