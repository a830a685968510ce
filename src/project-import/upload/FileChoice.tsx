import { Download, FileSpreadsheet, FileText, Upload } from 'lucide-react';
import { type DragEvent, useRef, useState } from 'react';
import { formatFileSize } from '../../core/display/formatFileSize.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { downloadExcelTemplate } from '../wizard/importClient.ts';
import { checkImportFile } from './checkImportFile.ts';
import type { UploadStepProps } from './UploadStep.tsx';

type Props = Pick<
  UploadStepProps,
  | 'format'
  | 'onFormatChange'
  | 'selectedFile'
  | 'onSelectFile'
  | 'onUpload'
  | 'onCancelUpload'
  | 'uploading'
  | 'online'
  | 'errorMessage'
  | 'partialAnalysis'
>;

const ways = {
  excel: {
    hint: 'projectImport.upload.hint',
    dropHint: 'projectImport.upload.dropHint',
    choose: 'projectImport.upload.chooseFile',
    upload: 'projectImport.upload.button',
    uploading: 'projectImport.upload.uploading',
    accept: '.xlsx,application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    Icon: FileSpreadsheet,
  },
  pdf: {
    hint: 'projectImport.upload.hintPdf',
    dropHint: 'projectImport.upload.dropHintPdf',
    choose: 'projectImport.upload.choosePdfFile',
    upload: 'projectImport.upload.buttonPdf',
    uploading: 'projectImport.upload.uploadingPdf',
    accept: '.pdf,application/pdf',
    Icon: FileText,
  },
} as const;

/** Selects a workbook or a PDF plan, checks and uploads it. */
export function FileChoice(props: Props) {
  const { format, selectedFile, onSelectFile, uploading, online, errorMessage } = props;
  const { t } = useTexts();
  const way = ways[format];
  const problem = checkImportFile(selectedFile, format);
  return (
    <section className="panel" aria-labelledby="import-file">
      <h2 id="import-file">{t('projectImport.upload.heading')}</h2>
      <ChoiceButtons
        label={t('projectImport.upload.heading')}
        items={[
          { value: 'excel', label: t('projectImport.upload.formatExcel') },
          { value: 'pdf', label: t('projectImport.upload.formatPdf') },
        ]}
        value={format}
        onChange={(chosen) => chosen !== format && props.onFormatChange(chosen)}
        isDisabled={uploading}
      />
      <DropZone isDisabled={uploading} onDrop={onSelectFile}>
        <way.Icon size={32} aria-hidden />
        {selectedFile ? (
          <p>
            <span className="read-out">{t('projectImport.upload.selectedFile')}: </span>
            <b>{selectedFile.name}</b>
            <small>
              {t('projectImport.upload.fileSize')}: {formatFileSize(selectedFile.size)}
            </small>
          </p>
        ) : (
          <p className="soft">{t(way.dropHint)}</p>
        )}
        <FileButton
          key={format}
          accept={way.accept}
          isPrimary={problem !== undefined && !props.partialAnalysis}
          isDisabled={uploading}
          onChoose={onSelectFile}
        >
          {t(way.choose)}
        </FileButton>
      </DropZone>
      {selectedFile && problem && <p role="alert">{t(`projectImport.upload.${problem}`)}</p>}
      {errorMessage && <p role="alert">{errorMessage}</p>}
      <div className="import-send">
        <RunButton
          // Not highlighted beside a partial analysis, since reviewing that comes first.
          className={problem || props.partialAnalysis ? undefined : 'primary'}
          disabled={!online || uploading || problem !== undefined}
          aria-busy={uploading}
          onClick={props.onUpload}
        >
          <Upload size={20} aria-hidden />
          {t(uploading ? way.uploading : way.upload)}
        </RunButton>
        {uploading && (
          <button type="button" ref={focusParentOnUnmount} onClick={props.onCancelUpload}>
            {t('cancel')}
          </button>
        )}
      </div>
      <small>{t(way.hint)}</small>
      {format === 'excel' && <TemplateButton isDisabled={!online || uploading} />}
    </section>
  );
}

interface DropZoneProps {
  readonly isDisabled: boolean;
  readonly onDrop: (file: File) => void;
  readonly children: React.ReactNode;
}

function DropZone({ isDisabled, onDrop, children }: DropZoneProps) {
  const [isActive, setActive] = useState(false);

  function leave({ currentTarget, relatedTarget }: DragEvent) {
    const isWithin = relatedTarget instanceof Node && currentTarget.contains(relatedTarget);
    if (!isWithin) setActive(false);
  }

  // Without `preventDefault`, the browser would leave the page to open the file.
  function drop(event: DragEvent) {
    event.preventDefault();
    setActive(false);
    const [file] = event.dataTransfer.files;
    if (file && !isDisabled) onDrop(file);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the button inside does the same without dragging
    <div
      className={isActive ? 'import-drop active' : 'import-drop'}
      onDragOver={(event) => {
        event.preventDefault();
        if (!isDisabled) setActive(true);
      }}
      onDragLeave={leave}
      onDrop={drop}
    >
      {children}
    </div>
  );
}

interface FileButtonProps {
  readonly accept: string;
  readonly isPrimary: boolean;
  readonly isDisabled: boolean;
  readonly onChoose: (file: File) => void;
  readonly children: string;
}

function FileButton({ accept, isPrimary, isDisabled, onChoose, children }: FileButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        ref={input}
        type="file"
        hidden
        aria-label={children}
        accept={accept}
        disabled={isDisabled}
        onChange={({ currentTarget }) => {
          const file = currentTarget.files?.[0];
          // Reset, so that the user can select the same file again after correcting it.
          currentTarget.value = '';
          // The file dialog may have been opened before the upload began.
          if (file && !isDisabled) onChoose(file);
        }}
      />
      <RunButton
        className={isPrimary ? 'primary' : undefined}
        disabled={isDisabled}
        onClick={() => input.current?.click()}
      >
        {children}
      </RunButton>
    </>
  );
}

function TemplateButton({ isDisabled }: { readonly isDisabled: boolean }) {
  const { t } = useTexts();
  const [hasFailed, setFailed] = useState(false);

  async function download() {
    setFailed(false);
    await downloadExcelTemplate().catch(() => setFailed(true));
  }

  return (
    <>
      {hasFailed && <p role="alert">{t('projectImport.drafts.actionError')}</p>}
      <RunButton disabled={isDisabled} onClick={() => void download()}>
        <Download size={20} aria-hidden />
        {t('projectImport.upload.downloadTemplate')}
      </RunButton>
    </>
  );
}
