import type { Dispatch, SetStateAction } from 'react';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import type { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RowBrowser } from './RowBrowser.tsx';
import { type RowView, startView } from './rowView.ts';
import type { SheetList } from './sheetNames.ts';
import type { WorkbookWrites } from './useWorkbookWrites.ts';

export interface SourceRowsProps {
  readonly session: ImportSession;
  readonly sheets: SheetList;
  readonly writes: WorkbookWrites;
  readonly view: RowView;
  readonly onView: Dispatch<SetStateAction<RowView>>;
  /** Asks before a step discards unsaved input in one of the forms here. */
  readonly forms: ReturnType<typeof useGuardedPart>;
  /** Moves the focus back to where the rows were opened from. */
  readonly onBack: () => void;
  /** Closes the rows, and moves the focus back as well. */
  readonly onLeave: () => void;
}

/** Shows the uploaded workbook, in which the user can look things up and correct them. */
export function SourceRows(props: SourceRowsProps) {
  const { session, view, onView, forms, onBack } = props;
  const { isShown, hasOpener, sheet } = view;
  const { t } = useTexts();

  function hide() {
    onView(startView(sheet));
    if (hasOpener) onBack();
  }

  return (
    <section className="panel">
      <div className="heading">
        <h2>{t('projectImport.excel.sourceRows')}</h2>
        <button
          type="button"
          aria-expanded={isShown}
          onClick={() => (isShown ? forms.askBefore(hide) : onView({ ...view, isShown: true }))}
        >
          {t(`projectImport.excel.${isShown ? 'hideRows' : 'showRows'}`)}
        </button>
      </div>
      {isShown && !session.sourceMetadata.excelSourceAvailable && (
        <p className="work-warning">{t('projectImport.errors.EXCEL_SOURCE_NOT_STORED')}</p>
      )}
      {isShown && session.sourceMetadata.excelSourceAvailable && (
        <DirtyFlagContext value={forms.report}>
          <RowBrowser {...props} />
        </DirtyFlagContext>
      )}
    </section>
  );
}
