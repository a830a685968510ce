import type { ReactNode } from 'react';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PdfViewer } from '../viewer/onDemand.ts';
import type { PageRegion, PlacedRectangle } from '../viewer/PageRegion.ts';
import type { DocumentFocus } from './useDocumentFocus.ts';
import './workspace.css';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly focus: DocumentFocus;
  /** The label of the button that shows the results on narrow screens. */
  readonly resultsLabel: string;
  /** Regions to draw on the page in addition to the focused one. */
  readonly regions?: readonly PageRegion[];
  /** If given, the user can select areas of the page. */
  readonly onSelect?: (rectangle: PlacedRectangle) => void;
  /** Called when the user taps a region. By default, the region is focused again. */
  readonly onRegion?: (region: PageRegion) => void;
  /** The results. They are scrolled back to the top when `part` changes. */
  readonly children: ReactNode;
  readonly part?: string | number;
}

/** Shows a document and the results about it side by side. On narrow screens, only one of them is visible. */
export function DocumentWorkspace(props: Props) {
  const { projectId, document, focus, resultsLabel, onSelect, onRegion, children, part } = props;
  const { t } = useTexts();
  const { region, pane, setPane } = focus;
  const { regions = [] } = props;
  const isDrawn = !region || regions.some(({ id }) => id === region.id);
  return (
    <div className="workspace" data-pane={pane}>
      <ChoiceButtons
        label={t('documents.section')}
        items={[
          { value: 'DOCUMENT', label: t('recognition.mobile.DOCUMENT') },
          { value: 'RESULTS', label: resultsLabel },
        ]}
        value={pane}
        onChange={setPane}
      />
      <div className="workspace-document">
        <PdfViewer
          projectId={projectId}
          documentId={document.id}
          pageCount={document.pageCount}
          admin={onSelect !== undefined}
          regions={isDrawn ? regions : [...regions, region]}
          focusedRegion={region}
          {...(onSelect && { onSelect })}
          onRegion={onRegion ?? focus.showSource}
        />
      </div>
      <div key={part} className="workspace-results">
        {children}
      </div>
    </div>
  );
}
