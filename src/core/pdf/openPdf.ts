import {
  GlobalWorkerOptions,
  getDocument,
  type PDFPageProxy,
  RenderingCancelledException,
  VerbosityLevel,
} from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerAddress from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker&url';
import type { PageBox, Rectangle, ViewportTransform } from '../contracts/pageGeometry.ts';
import { chooseResolution } from './chooseResolution.ts';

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
  /** Frees what drawing it took. */
  readonly release: () => void;
}

export interface PageDrawing {
  /** False for one that was cancelled. */
  readonly isDrawn: Promise<boolean>;
  readonly cancel: () => void;
}

const CHUNK_BYTES = 1_048_576;
const LARGEST_SURFACE_BYTES = 16_777_216;
const LARGEST_IMAGE = 16_777_216;
/** An A3 page scanned at 300 dpi has more than the usual limit; decoding takes hundreds of megabytes, too much for a phone. */
const LARGEST_IMAGE_AT_A_DESK = 33_554_432;

GlobalWorkerOptions.workerSrc = workerAddress;
const staticFolder = new URL('/pdf/', globalThis.location.origin).href;

export function openPdf(source: PdfSource): OpeningPdf {
  const isAtADesk = matchMedia('(pointer: fine)').matches;
  const loading = getDocument({
    ...('bytes' in source ? { data: source.bytes } : { url: source.address, withCredentials: true }),
    rangeChunkSize: CHUNK_BYTES,
    disableAutoFetch: true,
    disableStream: true,
    isEvalSupported: false,
    enableXfa: false,
    useSystemFonts: false,
    maxImageSize: isAtADesk ? LARGEST_IMAGE_AT_A_DESK : LARGEST_IMAGE,
    canvasMaxAreaInBytes: LARGEST_SURFACE_BYTES,
    verbosity: VerbosityLevel.ERRORS,
    cMapUrl: `${staticFolder}cmaps/`,
    standardFontDataUrl: `${staticFolder}standard_fonts/`,
    wasmUrl: `${staticFolder}wasm/`,
    iccUrl: `${staticFolder}iccs/`,
  });
  return {
    file: loading.promise.then((file) => ({
      pageCount: file.numPages,
      readPage: async (number) => describePage(await file.getPage(number)),
    })),
    close: () => void loading.destroy(),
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

function describePage(page: PDFPageProxy): PdfPage {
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
    release: () => void page.cleanup(),
  };
}
