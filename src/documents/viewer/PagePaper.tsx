import { type PointerEvent, type RefObject, useRef, useState } from 'react';
import { pageRectToViewport, type Rectangle } from '../../core/contracts/pageGeometry.ts';
import { nameNote } from '../../core/display/nameNote.ts';
import type { PageSheet } from '../../core/pdf/openPdf.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { PageRegion, PlacedRectangle } from './PageRegion.ts';

/** Whether dragging moves the page or selects an area. */
export type PointerMode = 'PAN' | 'SELECT';

const SMALLEST_SELECTION = 3;

interface Props {
  readonly area: RefObject<HTMLElement | null>;
  readonly paper: RefObject<HTMLDivElement | null>;
  readonly canvas: RefObject<HTMLCanvasElement | null>;
  readonly closeLayer: RefObject<HTMLDivElement | null>;
  readonly pageNumber: number;
  readonly sheet: PageSheet | undefined;
  /** Whether the page is drawn. No area can be selected before. */
  readonly isDrawn: boolean;
  readonly mode: PointerMode;
  readonly regions: readonly PageRegion[];
  readonly focusedId: string | undefined;
  /** Called with the selected area, in pixels of the sheet. */
  readonly onSelect: (drawn: Rectangle) => void;
  readonly onRegion: ((region: PageRegion) => void) | undefined;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

interface Gesture {
  readonly pageNumber: number;
  readonly mode: PointerMode;
  readonly from: Point;
  readonly screen: Point;
  readonly scroll: Point;
}

/** The page in its displayed size, with its regions. */
export function PagePaper(props: Props) {
  const { area, paper, canvas, closeLayer, pageNumber, sheet, isDrawn, mode, regions, focusedId } = props;
  const { t } = useTexts();
  const gesture = useRef<Gesture>(undefined);
  const [selection, setSelection] = useState<PlacedRectangle>();

  function begin(event: PointerEvent<HTMLElement>) {
    // On touch screens, the browser scrolls the page itself, and continues with the page around the viewer.
    const isScrolling = mode === 'PAN' && event.pointerType === 'touch';
    if (!sheet || isScrolling || !event.isPrimary || event.button !== 0) return;
    if (mode === 'SELECT' && !isDrawn) return;
    const { scrollLeft: x = 0, scrollTop: y = 0 } = area.current ?? {};
    const from = pointOn(event, sheet);
    event.currentTarget.setPointerCapture(event.pointerId);
    gesture.current = {
      pageNumber,
      mode,
      from,
      scroll: { x, y },
      screen: { x: event.clientX, y: event.clientY },
    };
    if (mode === 'SELECT') setSelection({ pageNumber, ...from, width: 0, height: 0 });
  }

  function move(event: PointerEvent<HTMLElement>) {
    if (gesture.current?.pageNumber !== pageNumber || !sheet) return;
    const { mode, from, screen, scroll } = gesture.current;
    if (mode === 'SELECT') setSelection({ pageNumber, ...boxBetween(from, pointOn(event, sheet)) });
    else area.current?.scrollTo(scroll.x + screen.x - event.clientX, scroll.y + screen.y - event.clientY);
  }

  function end(event: PointerEvent<HTMLElement>) {
    const ended = gesture.current;
    cancel();
    if (ended?.mode !== 'SELECT' || ended.pageNumber !== pageNumber || !sheet) return;
    const drawn = boxBetween(ended.from, pointOn(event, sheet));
    if (drawn.width < SMALLEST_SELECTION || drawn.height < SMALLEST_SELECTION) return;
    props.onSelect(drawn);
  }

  function cancel() {
    gesture.current = undefined;
    setSelection(undefined);
  }

  return (
    <div
      ref={paper}
      className="pdf-paper"
      data-mode={mode}
      style={{ width: sheet?.width, height: sheet?.height }}
      onPointerDown={begin}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={cancel}
    >
      <canvas ref={canvas} role="img" aria-label={t('documents.pdfPage', { page: pageNumber })} />
      <div ref={closeLayer} aria-hidden />
      {sheet &&
        regions.map((region) => (
          <button
            key={region.id}
            type="button"
            className="pdf-region"
            // Tab leads from the page directly to the button that selects its visible part.
            tabIndex={mode === 'SELECT' ? -1 : undefined}
            aria-current={region.id === focusedId || undefined}
            aria-label={t('documents.regionOnPage', { page: pageNumber, id: region.id.slice(0, 8) })}
            title={region.note ? nameNote(region.note) : undefined}
            style={{
              ...placeOf(pageRectToViewport(region, sheet.pageBox, sheet.transform)),
              // Smaller regions are above larger ones, so that a region inside another one can be clicked.
              zIndex: regions.filter((other) => areaOf(other) > areaOf(region)).length,
            }}
            onPointerDown={(event) => event.stopPropagation()}
            onClick={() => props.onRegion?.(region)}
          />
        ))}
      {selection?.pageNumber === pageNumber && <span className="pdf-selection" style={placeOf(selection)} />}
    </div>
  );
}

/** Returns the pointer's position on the page. Outside the page, returns the nearest point of its edge. */
function pointOn(event: PointerEvent<HTMLElement>, { width, height }: PageSheet): Point {
  const { left, top } = event.currentTarget.getBoundingClientRect();
  return {
    x: Math.min(width, Math.max(0, event.clientX - left)),
    y: Math.min(height, Math.max(0, event.clientY - top)),
  };
}

function boxBetween(one: Point, other: Point): Rectangle {
  return {
    x: Math.min(one.x, other.x),
    y: Math.min(one.y, other.y),
    width: Math.abs(one.x - other.x),
    height: Math.abs(one.y - other.y),
  };
}

function areaOf({ width, height }: Rectangle): number {
  return width * height;
}

function placeOf({ x, y, width, height }: Rectangle) {
  return { left: x, top: y, width, height };
}
