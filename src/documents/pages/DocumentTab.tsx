import type { User } from '../../core/contracts/accounts.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { onDemand } from '../../core/ui/onDemand.tsx';
import { ActivityHistory } from '../../editing/history/ActivityHistory.tsx';
import { ImportDraftPanel } from '../draft/ImportDraftPanel.tsx';
import { DocumentVersionsPanel } from '../versions/DocumentVersionsPanel.tsx';
import { ViewerTab } from './ViewerTab.tsx';

const RecognitionUI = onDemand(async () => (await import('../recognition/RecognitionUI.tsx')).default);
const ReferenceUI = onDemand(async () => (await import('../reference/ReferenceUI.tsx')).default);
const TopologyUI = onDemand(async () => (await import('../topology/TopologyUI.tsx')).default);
const ImportApplicationUI = onDemand(
  async () => (await import('../application/ImportApplicationUI.tsx')).default,
);

const officeTabs = ['analysis', 'reference', 'quality', 'topology', 'draft', 'import'] as const;
const commonTabs = ['viewer', 'versions', 'history'] as const;
export type DocumentTabName = (typeof officeTabs | typeof commonTabs)[number];

export function tabsOf({ role }: User): readonly DocumentTabName[] {
  const [viewer, ...others] = commonTabs;
  return role === 'ADMIN' ? [viewer, ...officeTabs, ...others] : commonTabs;
}

interface Props {
  readonly tab: DocumentTabName;
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly user: User;
}

export function DocumentTab({ tab, projectId, document, user }: Props) {
  const shared = { projectId, document };
  switch (tab) {
    case 'viewer':
      return <ViewerTab {...shared} user={user} />;
    case 'analysis':
      return <RecognitionUI {...shared} />;
    case 'reference':
      return <ReferenceUI key="reference" {...shared} />;
    case 'quality':
      return <ReferenceUI key="quality" {...shared} quality />;
    case 'topology':
      return <TopologyUI {...shared} />;
    case 'draft':
      return <ImportDraftPanel projectId={projectId} documentId={document.id} />;
    case 'import':
      return <ImportApplicationUI {...shared} />;
    case 'versions':
      return <DocumentVersionsPanel {...shared} />;
    case 'history':
      return <ActivityHistory projectId={projectId} documentId={document.id} />;
  }
}
