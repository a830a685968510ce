import {
  GlobalWorkerOptions,
  getDocument,
  type PDFPageProxy,
  PDFWorker,
  RenderingCancelledException,
  VerbosityLevel,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import { API_ORIGIN } from '../api/serverClient.ts';
import type { PageBox, Rectangle, ViewportTransform } from '../contracts/pageGeometry.ts';
import { chooseResolution } from './chooseResolution.ts';
import workerAddress from './pdfWorker.ts?worker&url';
import { PICTURE_LEFT_OUT } from './pictureLeftOut.ts';
import { type PrintedText, readPrinted } from './printedText.ts';

/** A file at an address of the service, fetched in ranges as its pages need them, or a file in memory. */
export type PdfSource = { readonly address: string } | { readonly bytes: Uint8Array<ArrayBuffer> };

export interface OpeningPdf {
  readonly file: Promise<PdfFile>;
  /** Cancels the opening, or closes the file if it is open. */
  readonly close: () => void;
}

export interface PdfFile {
  readonly pageCount: number;
  /** Page numbers start at 1. */
  readonly readPage: (number: number) => Promise<PdfPage>;
}

/** How a page is viewed. At scale 1, a point of the page is a CSS pixel. */
export interface PageView {
  readonly scale: number;
  /** In degrees, as a multiple of 90. Added to the page's own rotation. */
  readonly rotation: number;
}

/** The size of a page on the display, in CSS pixels, and how its coordinates are transformed to them. */
export interface PageSheet {
  readonly width: number;
  readonly height: number;
  readonly pageBox: PageBox;
  readonly transform: ViewportTransform;
}

export interface PdfPage {
  readonly number: number;
  readonly measure: (view: PageView) => PageSheet;
  /** Draws the page, or only a part of its sheet, with at most `pixelBudget` pixels. */
  readonly draw: (
    canvas: HTMLCanvasElement,
    view: PageView,
    pixelBudget: number,
    part?: Rectangle,
  ) => PageDrawing;
  /** Whether an image is missing from the drawing, since it is too large for the device or corrupt. */
  readonly isIncomplete: () => boolean;
  /** Finds nothing in a scan, which only consists of an image. */
  readonly readText: () => Promise<PrintedText>;
  /** Frees the memory that was used for drawing. */
  readonly release: () => void;
}

export interface PageDrawing {
  /** Resolves to false if the drawing was cancelled. */
  readonly isDrawn: Promise<boolean>;
  readonly cancel: () => void;
}

const CHUNK_BYTES = 1_048_576;
/**
 * Images with more pixels than `maxImageSize` are skipped, and those above `canvasMaxAreaInBytes` are scaled down.
 * An A3 sheet scanned at 300 dpi just fits on a phone, where it briefly takes up to 300 MB. An A1 sheet takes a
 * gigabyte, which only desktop computers have.
 */
const ON_A_PHONE = { maxImageSize: 18_000_000, canvasMaxAreaInBytes: 16_777_216 };
const AT_A_DESK = { maxImageSize: 72_000_000, canvasMaxAreaInBytes: 67_108_864 };

/**
 * Without this header, Chromium delays each range of a file while another one is unanswered, since it might cache the
 * answer. A service on another origin needn't allow the header.
 */
const rangeHeaders = API_ORIGIN === '' ? { 'Cache-Control': 'no-cache' } : {};

GlobalWorkerOptions.workerSrc = workerAddress;
const staticFolder = new URL('/pdf/', globalThis.location.origin).href;

export function openPdf(source: PdfSource): OpeningPdf {
  // The worker reports skipped images only as warnings.
  const worker = new PDFWorker({ verbosity: VerbosityLevel.WARNINGS });
  let drawnPage: PageState | undefined;
  const hear = ({ data }: MessageEvent) => {
    if (data === PICTURE_LEFT_OUT && drawnPage) drawnPage.isIncomplete = true;
  };
  worker.promise.then(
    () => worker.port.addEventListener('message', hear),
    () => undefined, // Closed before the worker had started.
  );
  const loading = getDocument({
    worker,
    ...('bytes' in source
      ? { data: source.bytes }
      : { url: source.address, withCredentials: true, httpHeaders: rangeHeaders }),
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

/** Opens a file that must be fetched completely first. */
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
