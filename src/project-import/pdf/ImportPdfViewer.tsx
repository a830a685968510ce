import { ChevronLeft, ChevronRight, RotateCw, X, ZoomIn, ZoomOut } from 'lucide-react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { openFetchedPdf } from '../../core/pdf/openPdf.ts';
import { type PagePicture, usePageDrawing } from '../../core/pdf/usePageDrawing.ts';
import { usePdfPage } from '../../core/pdf/usePdfPage.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { highlightRegion } from './highlightRegion.ts';
import type { PdfFocusTarget } from './PdfFocusTarget.ts';
import { readSourcePdf } from './sourcePdf.ts';
import './importPdf.css';

const PIXEL_BUDGET = 4_000_000;
const ZOOM = { first: 0.75, step: 0.2, least: 0.35, most: 2.5 };

interface Props {
  readonly sessionId: string;
  /** Each new object makes the viewer show its page and region again, even if their values are the same. */
  readonly focusTarget?: PdfFocusTarget | undefined;
  readonly onClose?: (() => void) | undefined;
}

/** Shows the source PDF of an import, a page at a time, and highlights the region that a step refers to. */
export function ImportPdfViewer({ sessionId, focusTarget, onClose }: Props) {
  const { t } = useTexts();
  const [wantedPage, setWantedPage] = useState(focusTarget?.page ?? 1);
  const [scale, setScale] = useState(ZOOM.first);
  const [rotation, setRotation] = useState(0);
  const [seenTarget, setSeenTarget] = useState(focusTarget);
  if (seenTarget !== focusTarget) {
    setSeenTarget(focusTarget);
    if (focusTarget) setWantedPage(focusTarget.page);
  }

  const open = useCallback(() => openFetchedPdf(() => readSourcePdf(sessionId)), [sessionId]);
  const { page, pageCount = 1, error: fileError, reopen } = usePdfPage(open, wantedPage);
  const number = Math.min(wantedPage, pageCount);
  const picture = useMemo((): PagePicture | undefined => {
    if (!page) return undefined;
    const view = { scale, rotation };
    return { page, view, sheet: page.measure(view), pixelBudget: PIXEL_BUDGET };
  }, [page, scale, rotation]);

  const canvas = useRef<HTMLCanvasElement>(null);
  const { isDrawing, isIncomplete, error: drawError } = usePageDrawing(canvas, picture);
  const error = fileError ?? drawError;
  const isOnFocusPage = focusTarget?.page === number;
  const highlight = useMemo(() => {
    const isShown = picture !== undefined && focusTarget?.page === picture.page.number;
    return isShown && focusTarget.region ? highlightRegion(focusTarget.region, picture.sheet) : undefined;
  }, [picture, focusTarget]);

  const area = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const frame = area.current;
    if (!frame || !highlight) return;
    frame.scrollTo({
      left: highlight.x + highlight.width / 2 - frame.clientWidth / 2,
      top: highlight.y + highlight.height / 2 - frame.clientHeight / 2,
      behavior: 'smooth',
    });
  }, [highlight]);

  function zoom(direction: 1 | -1) {
    const next = Math.round((scale + direction * ZOOM.step) * 100) / 100;
    setScale(Math.min(ZOOM.most, Math.max(ZOOM.least, next)));
  }

  return (
    <section
      className="import-pdf"
      aria-label={t('projectImport.pdfViewer.title')}
      aria-busy={!error && (page?.number !== number || isDrawing)}
    >
      <div className="import-pdf-tools">
        <h2>{t('projectImport.pdfViewer.title')}</h2>
        <div>
          <IconButton
            icon={ChevronLeft}
            label={t('projectImport.pdfViewer.prevPage')}
            disabled={number <= 1}
            onPress={() => setWantedPage(number - 1)}
          />
          <output>{t('projectImport.pdfViewer.pageOf', { page: number, total: pageCount })}</output>
          <IconButton
            icon={ChevronRight}
            label={t('projectImport.pdfViewer.nextPage')}
            disabled={number >= pageCount}
            onPress={() => setWantedPage(number + 1)}
          />
        </div>
        <div>
          <IconButton icon={ZoomOut} label={t('projectImport.pdfViewer.zoomOut')} onPress={() => zoom(-1)} />
          <output>{Math.round(scale * 100)}%</output>
          <IconButton icon={ZoomIn} label={t('projectImport.pdfViewer.zoomIn')} onPress={() => zoom(1)} />
          <IconButton
            icon={RotateCw}
            label={t('projectImport.pdfViewer.rotate')}
            onPress={() => setRotation((rotation + 90) % 360)}
          />
        </div>
        {onClose && <IconButton icon={X} label={t('projectImport.pdfViewer.close')} onPress={onClose} />}
      </div>
      {focusTarget && page && (
        <p className="import-pdf-focus">
          {t('projectImport.pdfViewer.focusedOn')}: <b>{focusTarget.label}</b> (
          {t('projectImport.pdfViewer.pageOf', { page: focusTarget.page, total: pageCount })})
          {isOnFocusPage && !focusTarget.region && (
            <small>{t('projectImport.pdfViewer.noExactRegion')}</small>
          )}
        </p>
      )}
      {error && (
        <div role="alert" className="error-state">
          <p>{t('projectImport.pdfViewer.loadError')}</p>
          <button type="button" onClick={reopen}>
            {t('retry')}
          </button>
        </div>
      )}
      {isIncomplete && (
        <p role="status" className="work-warning">
          {t('documents.pictureLeftOut')}
        </p>
      )}
      {!page && !error && (
        <p role="status" className="loading">
          <span className="spinner" />
          {t('projectImport.pdfViewer.loading')}
        </p>
      )}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keys scroll the page only while it has the focus */}
      <div ref={area} className="import-pdf-area" tabIndex={0} hidden={!page}>
        <div
          className="import-pdf-page"
          style={
            picture && { width: Math.ceil(picture.sheet.width), height: Math.ceil(picture.sheet.height) }
          }
        >
          <canvas ref={canvas} role="img" aria-label={t('documents.pdfPage', { page: number })} />
          {highlight && (
            <div
              role="img"
              className="import-pdf-highlight"
              aria-label={focusTarget?.label || 'Highlighted PDF region'}
              style={{
                left: highlight.x,
                top: highlight.y,
                width: highlight.width,
                height: highlight.height,
              }}
            />
          )}
        </div>
      </div>
    </section>
  );
}
