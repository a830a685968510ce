import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { buildApiUrl } from '../../core/api/serverClient.ts';
import { PageRect, type Rectangle, viewportRectToPage } from '../../core/contracts/pageGeometry.ts';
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
import { usePagePlace, visiblePartOf } from './usePagePlace.ts';
import { ViewerToolbar } from './ViewerToolbar.tsx';
import './viewer.css';

const PIXEL_BUDGET = 4_000_000;

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly pageCount: number;
  /** Whether the user can select an area. */
  readonly admin: boolean;
  readonly regions: readonly PageRegion[];
  /**
   * The highlighted region. Each new object makes the viewer turn to the region's page and centre the region once.
   */
  readonly focusedRegion: PageRegion | null;
  /** The page to begin with. By default, the page that was open last. */
  readonly initialPage?: number | undefined;
  /** Each new number starts a selection, and 0 ends it. */
  readonly selectRequest?: number;
  /** Called for every page that is shown, including the first one. */
  readonly onPage?: (page: number) => void;
  /** Called when a page has been drawn, with a function that returns the text printed in a part of it. */
  readonly onText?: ((page: number, textIn: PrintedText) => void) | undefined;
  readonly onSelect?: (rectangle: PlacedRectangle) => void;
  readonly onRegion?: (region: PageRegion) => void;
}

/** Shows a document page by page. Opening another document resets the viewer. */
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
  // Memoized, so that the page is only redrawn if its scale changes, and not for every new width.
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
    documentId,
    area,
    paper,
    stored,
    picture,
    focusedRegion,
    onWidth: setAreaWidth,
  });
  const isTextWanted = props.onText !== undefined;
  const tellText = useEffectEvent((read: PdfPage, textIn: PrintedText) =>
    props.onText?.(read.number, textIn),
  );
  useEffect(() => {
    if (!page || !isDrawn || !isTextWanted) return;
    // If the text can't be read, the regions are named after their types.
    page.readText().then(
      (textIn) => tellText(page, textIn),
      () => undefined,
    );
  }, [page, isDrawn, isTextWanted]);
  const pixelBudget = picture?.pixelBudget ?? 0;
  const isLimited = picture !== undefined && isResolutionLimited(picture.sheet, pixelBudget);
  useCloseDrawing(closeLayer, picture, isDrawn && isLimited ? visiblePart : undefined);
  // Whether even the separate drawing of the visible part is coarser than the display could show it.
  const isCoarse = visiblePart !== undefined && isResolutionLimited(visiblePart, pixelBudget);

  const download = useSingleSave();
  const startDownload = () => void download.save(() => downloadOriginal(filePath));

  const error = fileError ?? drawError;
  const isWaiting = !error && (page?.number !== number || isDrawing);
  const canSelect = isDrawn && page?.number === number;

  function limitPage(page: number): number {
    return Math.max(1, Math.min(pageCount, page));
  }

  /** Reports the selected area, which is given in pixels of the sheet. */
  function select(drawn: Rectangle) {
    if (!picture) return;
    const { page, sheet } = picture;
    const { data } = PageRect.safeParse(viewportRectToPage(drawn, sheet.pageBox, sheet.transform));
    if (!data) return;
    setMode('PAN');
    props.onSelect?.({ ...data, pageNumber: page.number });
  }

  function selectVisible() {
    if (!picture || !area.current || !paper.current) return;
    // The button disappears. Dragging leaves the focus on the page, too.
    area.current.focus({ preventScroll: true });
    select(visiblePartOf(area.current, paper.current, picture));
  }

  function drawCoarser() {
    setBudgetFactor(0.5);
    setFit('PAGE');
    reopen();
  }

  return (
    <section ref={section} className="pdf-viewer" aria-label={t('documents.viewer')} aria-busy={isWaiting}>
      <ViewerToolbar
        page={number}
        pageCount={pageCount}
        onPage={setNumber}
        scale={scale}
        mode={mode}
        onMode={setMode}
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
          // If the browser refuses, nothing changes.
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
        {/* biome-ignore lint/a11y/noNoninteractiveTabindex: lets the keyboard scroll a page without regions */}
        <div ref={area} className="pdf-area" tabIndex={0}>
          <PagePaper
            area={area}
            paper={paper}
            canvas={canvas}
            closeLayer={closeLayer}
            mode={mode}
            isDrawn={canSelect}
            pageNumber={number}
            sheet={picture?.sheet}
            regions={page?.number === number ? regions.filter((region) => region.pageNumber === number) : []}
            focusedId={focusedRegion?.id}
            onSelect={select}
            onRegion={props.onRegion}
          />
        </div>
      </div>
      {mode === 'SELECT' && (
        // For users who can't drag, such as those who only use the keyboard.
        <RunButton disabled={!canSelect} onClick={selectVisible}>
          {t('documents.selectVisible')}
        </RunButton>
      )}
      {isCoarse && <small>{t('documents.resolutionLimited')}</small>}
    </section>
  );
}
