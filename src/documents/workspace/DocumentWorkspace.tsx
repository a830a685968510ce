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
  /** Names the results on the button that brings them to the front. */
  readonly resultsLabel: string;
  /** Drawn over the page beside the focused place. */
  readonly regions?: readonly PageRegion[];
  /** Lets areas be selected. */
  readonly onSelect?: (rectangle: PlacedRectangle) => void;
  /** A tap on a region; it is focused again unless given. */
  readonly onRegion?: (region: PageRegion) => void;
  /** The results. Another part of them begins at its top. */
  readonly children: ReactNode;
  readonly part?: string | number;
}

/** A document beside what is said of it. On a narrow screen one of the two shows at a time. */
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
