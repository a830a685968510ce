import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { buildApiUrl } from '../../core/api/serverClient.ts';
import { isResolutionLimited } from '../../core/pdf/chooseResolution.ts';
import { openPdf, type PdfPage } from '../../core/pdf/openPdf.ts';
import type { PrintedText } from '../../core/pdf/printedText.ts';
import { type PagePicture, usePageDrawing } from '../../core/pdf/usePageDrawing.ts';
import { usePdfPage } from '../../core/pdf/usePdfPage.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useSingleSave } from '../../editing/writing/useSingleSave.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { downloadOriginal } from './downloadOriginal.ts';
import { PagePaper, type PointerMode } from './PagePaper.tsx';
import type { PageRegion, PlacedRectangle } from './PageRegion.ts';
import { choosePageScale, type FitMode, stepScale } from './pageScale.ts';
import { readPdfViewState } from './pdfViewState.ts';
import { useCloseDrawing } from './useCloseDrawing.ts';
import { usePagePlace } from './usePagePlace.ts';
import { ViewerToolbar } from './ViewerToolbar.tsx';
import './viewer.css';

const PIXEL_BUDGET = 4_000_000;

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly pageCount: number;
  /** Whether an area can be selected. */
  readonly admin: boolean;
  readonly regions: readonly PageRegion[];
  /** Marked among them. Each new object turns the viewer to its page and centres it once. */
  readonly focusedRegion: PageRegion | null;
  /** In place of the page that was open last. */
  readonly initialPage?: number | undefined;
  /** Another number begins a selection, 0 ends it. */
  readonly selectRequest?: number;
  /** Tells every page that is turned to, the first one too. */
  readonly onPage?: (page: number) => void;
  /** Tells what is printed on a page, once that is drawn. */
  readonly onText?: ((page: number, textIn: PrintedText) => void) | undefined;
  readonly onSelect?: (rectangle: PlacedRectangle) => void;
  readonly onRegion?: (region: PageRegion) => void;
}

/** One page of a document at a time. Another document starts afresh. */
export function PdfViewer(props: Props) {
  return <Viewer key={props.documentId} {...props} />;
}

function Viewer(props: Props) {
  const { projectId, documentId, pageCount, admin, regions, focusedRegion, selectRequest = 0 } = props;
  const { t } = useTexts();
  const [stored] = useState(() => readPdfViewState(documentId));
  const [number, setNumber] = useState(() =>
    limitPage(focusedRegion?.pageNumber ?? props.initialPage ?? stored.page),
  );
  const [zoom, setZoom] = useState(stored.scale);
  const [fit, setFit] = useState<FitMode>(stored.scale ? 'CUSTOM' : 'WIDTH');
  const [rotation, setRotation] = useState<number>(stored.rotation);
  const [mode, setMode] = useState<PointerMode>('PAN');
  const [budgetFactor, setBudgetFactor] = useState(1);
  const [areaWidth, setAreaWidth] = useState<number>();

  const [seenRegion, setSeenRegion] = useState(focusedRegion);
  if (seenRegion !== focusedRegion) {
    setSeenRegion(focusedRegion);
    if (focusedRegion) setNumber(limitPage(focusedRegion.pageNumber));
  }
  const [seenRequest, setSeenRequest] = useState(selectRequest);
  if (seenRequest !== selectRequest) {
    setSeenRequest(selectRequest);
    setMode(selectRequest ? 'SELECT' : 'PAN');
  }

  const tellPage = useEffectEvent((page: number) => props.onPage?.(page));
  useEffect(() => tellPage(number), [number]);

  const filePath = joinPaths(documentPath(projectId, documentId), apiPath`/file`);
  const open = useCallback(() => openPdf({ address: buildApiUrl(filePath) }), [filePath]);
  const { page, pageCount: openPageCount, error: fileError, reopen } = usePdfPage(open, number);
  const isOpen = openPageCount !== undefined;
  const isMeasured = page !== undefined && areaWidth !== undefined;
  const scale = isMeasured
    ? choosePageScale(fit, zoom, page.measure({ scale: 1, rotation }), areaWidth)
    : zoom;
  // Another width or fit draws nothing anew as long as the scale stays.
  const picture = useMemo((): PagePicture | undefined => {
    if (!page || !isMeasured) return undefined;
    const view = { scale, rotation };
    return { page, view, sheet: page.measure(view), pixelBudget: PIXEL_BUDGET * budgetFactor };
  }, [page, isMeasured, scale, rotation, budgetFactor]);

  const section = useRef<HTMLElement>(null);
  const area = useRef<HTMLDivElement>(null);
  const paper = useRef<HTMLDivElement>(null);
  const canvas = useRef<HTMLCanvasElement>(null);
  const closeLayer = useRef<HTMLDivElement>(null);
  const { isDrawing, isDrawn, isIncomplete, error: drawError } = usePageDrawing(canvas, picture);
  const visiblePart = usePagePlace({
    ...{ documentId, area, paper, stored, picture, focusedRegion },
    onWidth: setAreaWidth,
  });
  const isTextWanted = props.onText !== undefined;
  const tellText = useEffectEvent((read: PdfPage, textIn: PrintedText) =>
    props.onText?.(read.number, textIn),
  );
  useEffect(() => {
    if (!page || !isDrawn || !isTextWanted) return;
    // Without it, its regions go by their kinds.
    page.readText().then(
      (textIn) => tellText(page, textIn),
      () => undefined,
    );
  }, [page, isDrawn, isTextWanted]);
  const pixelBudget = picture?.pixelBudget ?? 0;
  const isLimited = picture !== undefined && isResolutionLimited(picture.sheet, pixelBudget);
  useCloseDrawing(closeLayer, picture, isDrawn && isLimited ? visiblePart : undefined);
  // What is in sight stays coarse even when it is drawn by itself.
  const isCoarse = visiblePart !== undefined && isResolutionLimited(visiblePart, pixelBudget);

  const download = useSingleSave();
  const startDownload = () => void download.save(() => downloadOriginal(filePath));

  const error = fileError ?? drawError;
  const isWaiting = !error && (page?.number !== number || isDrawing);

  function limitPage(page: number): number {
    return Math.max(1, Math.min(pageCount, page));
  }

  function drawCoarser() {
    setBudgetFactor(0.5);
    setFit('PAGE');
    reopen();
  }

  return (
    <section ref={section} className="pdf-viewer" aria-label={t('documents.viewer')} aria-busy={isWaiting}>
      <ViewerToolbar
        {...{ page: number, pageCount, onPage: setNumber, scale, mode, onMode: setMode }}
        isDownloading={download.isPending}
        onDownload={startDownload}
        onZoom={(direction) => {
          setZoom(stepScale(scale, direction));
          setFit('CUSTOM');
        }}
        onFit={setFit}
        onRotate={() => setRotation((rotation + 90) % 360)}
        canSelect={admin}
        onFullscreen={() => {
          // A browser that refuses leaves the page as it is.
          const change = document.fullscreenElement
            ? document.exitFullscreen()
            : section.current?.requestFullscreen();
          change?.catch(() => undefined);
        }}
      />
      <ErrorAlert error={download.error} />
      {error && !isOpen && <ErrorState error={error} onRetry={reopen} />}
      {error && isOpen && (
        <>
          <ErrorAlert error={error} />
          <button type="button" onClick={drawCoarser}>
            {t('documents.lowResolution')}
          </button>
        </>
      )}
      {isIncomplete && (
        <div role="status" className="work-warning">
          <p>{t('documents.pictureLeftOut')}</p>
          <RunButton isRunning={download.isPending} onClick={startDownload}>
            {t('documents.download')}
          </RunButton>
        </div>
      )}
      <div className="pdf-frame">
        {isWaiting && <LoadingIndicator />}
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll a page without regions only from within */}
        <div ref={area} className="pdf-area" tabIndex={0}>
          <PagePaper
            {...{ area, paper, canvas, closeLayer, mode }}
            isDrawn={isDrawn && page?.number === number}
            pageNumber={number}
            sheet={picture?.sheet}
            regions={page?.number === number ? regions.filter((region) => region.pageNumber === number) : []}
            focusedId={focusedRegion?.id}
            onSelect={(rectangle) => {
              setMode('PAN');
              props.onSelect?.(rectangle);
            }}
            onRegion={props.onRegion}
          />
        </div>
      </div>
      {isCoarse && <small>{t('documents.resolutionLimited')}</small>}
    </section>
  );
}
