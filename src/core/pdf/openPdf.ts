import {
  GlobalWorkerOptions,
  getDocument,
  type PDFPageProxy,
  PDFWorker,
  RenderingCancelledException,
  VerbosityLevel,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import type { PageBox, Rectangle, ViewportTransform } from '../contracts/pageGeometry.ts';
import { chooseResolution } from './chooseResolution.ts';
import workerAddress from './pdfWorker.ts?worker&url';
import { PICTURE_LEFT_OUT } from './pictureLeftOut.ts';
import { type PrintedText, readPrinted } from './printedText.ts';

/** A file at an address of the service, read in ranges as its pages need them, or one that is held in memory. */
export type PdfSource = { readonly address: string } | { readonly bytes: Uint8Array<ArrayBuffer> };

export interface OpeningPdf {
  readonly file: Promise<PdfFile>;
  /** Gives up what isn't opened yet; takes back what is. */
  readonly close: () => void;
}

export interface PdfFile {
  readonly pageCount: number;
  /** Counted from 1. */
  readonly readPage: (number: number) => Promise<PdfPage>;
}

/** How a page is looked at. At scale 1 a point of the page is a pixel of the display. */
export interface PageView {
  readonly scale: number;
  /** In quarter turns of 90 degrees, added to the page's own. */
  readonly rotation: number;
}

/** A page as it lies on the display, in its pixels. */
export interface PageSheet {
  readonly width: number;
  readonly height: number;
  readonly pageBox: PageBox;
  readonly transform: ViewportTransform;
}

export interface PdfPage {
  readonly number: number;
  readonly measure: (view: PageView) => PageSheet;
  /** Draws the page, or the part of its sheet that is named, with no more pixels than the budget has. */
  readonly draw: (
    canvas: HTMLCanvasElement,
    view: PageView,
    pixelBudget: number,
    part?: Rectangle,
  ) => PageDrawing;
  /** Whether a picture is missing in what was drawn: one that is too large for the device, or broken. */
  readonly isIncomplete: () => boolean;
  /** Nothing of a scan, which is a picture. */
  readonly readText: () => Promise<PrintedText>;
  /** Frees what drawing it took. */
  readonly release: () => void;
}

export interface PageDrawing {
  /** False for one that was cancelled. */
  readonly isDrawn: Promise<boolean>;
  readonly cancel: () => void;
}

const CHUNK_BYTES = 1_048_576;
/**
 * How many pixels a picture may have, and how many bytes what is kept of it. An A3 sheet scanned at 300 dpi just fits on a phone
 * and takes it up to 300 MB for a moment; an A1 sheet takes a gigabyte, which only a desk has.
 */
const ON_A_PHONE = { maxImageSize: 18_000_000, canvasMaxAreaInBytes: 16_777_216 };
const AT_A_DESK = { maxImageSize: 72_000_000, canvasMaxAreaInBytes: 67_108_864 };

GlobalWorkerOptions.workerSrc = workerAddress;
const staticFolder = new URL('/pdf/', globalThis.location.origin).href;

export function openPdf(source: PdfSource): OpeningPdf {
  // Only the worker speaks of what it leaves out.
  const worker = new PDFWorker({ verbosity: VerbosityLevel.WARNINGS });
  let drawnPage: PageState | undefined;
  const hear = ({ data }: MessageEvent) => {
    if (data === PICTURE_LEFT_OUT && drawnPage) drawnPage.isIncomplete = true;
  };
  worker.promise.then(
    () => worker.port.addEventListener('message', hear),
    () => undefined, // Closed before it began.
  );
  const loading = getDocument({
    worker,
    ...('bytes' in source ? { data: source.bytes } : { url: source.address, withCredentials: true }),
    rangeChunkSize: CHUNK_BYTES,
    disableAutoFetch: true,
    disableStream: true,
    isEvalSupported: false,
    enableXfa: false,
    useSystemFonts: false,
    ...(matchMedia('(pointer: fine)').matches ? AT_A_DESK : ON_A_PHONE),
    verbosity: VerbosityLevel.ERRORS,
    cMapUrl: `${staticFolder}cmaps/`,
    standardFontDataUrl: `${staticFolder}standard_fonts/`,
    wasmUrl: `${staticFolder}wasm/`,
    iccUrl: `${staticFolder}iccs/`,
  });
  return {
    file: loading.promise.then((file) => ({
      pageCount: file.numPages,
      readPage: async (number) =>
        describePage(await file.getPage(number), (state) => {
          drawnPage = state;
        }),
    })),
    close: () => void loading.destroy().finally(() => worker.destroy()),
  };
}

/** A file that has to be fetched whole before it can be opened. */
export function openFetchedPdf(fetchBytes: () => Promise<Uint8Array<ArrayBuffer>>): OpeningPdf {
  let opening: OpeningPdf | undefined;
  let isClosed = false;
  return {
    file: fetchBytes().then((bytes) => {
      if (isClosed) throw new Error('Closed before it was opened');
      opening = openPdf({ bytes });
      return opening.file;
    }),
    close() {
      isClosed = true;
      opening?.close();
    },
  };
}

interface PageState {
  isIncomplete: boolean;
}

function describePage(page: PDFPageProxy, onDraw: (state: PageState) => void): PdfPage {
  const state: PageState = { isIncomplete: false };
  let printed: Promise<PrintedText> | undefined;
  const viewportOf = ({ scale, rotation }: PageView, offset = { x: 0, y: 0 }) =>
    page.getViewport({
      scale,
      rotation: (page.rotate + rotation) % 360,
      offsetX: offset.x,
      offsetY: offset.y,
    });
  return {
    number: page.pageNumber,
    measure(view) {
      const { width, height, transform } = viewportOf(view);
      return { width, height, pageBox: page.view, transform };
    },
    draw(canvas, view, pixelBudget, part) {
      onDraw(state);
      const { x, y, width, height } = part ?? { x: 0, y: 0, ...viewportOf(view) };
      const resolution = chooseResolution({ width, height }, pixelBudget);
      canvas.width = Math.max(1, Math.floor(width * resolution));
      canvas.height = Math.max(1, Math.floor(height * resolution));
      const viewport = viewportOf(
        { ...view, scale: view.scale * resolution },
        { x: -x * resolution, y: -y * resolution },
      );
      const task = page.render({ canvas, viewport });
      return {
        isDrawn: task.promise.then(
          () => true,
          (error) => {
            if (error instanceof RenderingCancelledException) return false;
            throw error;
          },
        ),
        cancel: () => task.cancel(),
      };
    },
    isIncomplete: () => state.isIncomplete,
    readText() {
      printed ??= page.getTextContent().then(({ items }) =>
        readPrinted(
          items.filter((item) => 'str' in item),
          page.view,
        ),
      );
      return printed;
    },
    release: () => void page.cleanup(),
  };
}
