import { on } from 'node:events';
import { Worker } from 'node:worker_threads';
import { Refusal } from '../Refusal.ts';
import type { TextLine } from '../records/documents.ts';
import { layOutText, type TextRun } from './layOutText.ts';

export interface PdfRequest {
  readonly bytes: Uint8Array;
  readonly mostPages: number;
}

/** A page each, or why there is none. */
export type PdfAnswer =
  | { readonly runs: readonly TextRun[]; readonly pageBox: readonly number[]; readonly isLast: boolean }
  | { readonly code: string };

const MOST_PAGES = 500;
const LONGEST_WAIT_MS = 120_000;
const MOST_MEGABYTES = 2048;

/** Waits for the next file: its library takes a while to load. */
let idle: Worker | undefined;

/**
 * What stands on each page of an uploaded file. Whatever isn't a readable PDF is refused by name. It is read in a thread of
 * its own, so that a large sheet holds up nobody else.
 */
export async function readPdf(bytes: Buffer): Promise<TextLine[][]> {
  if (!bytes.subarray(0, 1024).includes('%PDF-')) throw new Refusal(422, 'PDF_SIGNATURE_INVALID');
  const pages: TextLine[][] = [];
  for await (const answer of readPages({ bytes: new Uint8Array(bytes), mostPages: MOST_PAGES })) {
    if ('code' in answer) throw new Refusal(422, answer.code);
    pages.push(layOutText(answer.runs, answer.pageBox));
  }
  return pages;
}

async function* readPages(request: PdfRequest): AsyncGenerator<PdfAnswer> {
  const reader = idle ?? startReader();
  idle = undefined;
  reader.ref();
  let isLate = false;
  let isWhole = false;
  const timer = setTimeout(() => {
    isLate = true;
    reader.terminate();
  }, LONGEST_WAIT_MS);
  try {
    const answers = on(reader, 'message', { close: ['exit'] });
    reader.postMessage(request);
    for await (const [message] of answers) {
      const answer: PdfAnswer = message;
      isWhole = 'isLast' in answer && answer.isLast;
      yield answer;
      if (isWhole) return;
    }
  } catch {
    // Out of memory.
  } finally {
    clearTimeout(timer);
    // A damaged file can bring its reader down later.
    if (isWhole) rest(reader);
    else reader.terminate();
  }
  yield { code: isLate ? 'PDF_PROCESSING_TIMEOUT' : 'PDF_PROCESSING_FAILED' };
}

function startReader(): Worker {
  const reader = new Worker(new URL('./pdfWorker.mjs', import.meta.url), {
    resourceLimits: { maxOldGenerationSizeMb: MOST_MEGABYTES },
    execArgv: [],
  });
  // Whoever waits for an answer hears of it, too.
  reader.on('error', () => undefined);
  reader.once('exit', () => {
    if (idle === reader) idle = undefined;
  });
  return reader;
}

/** One is enough, and it doesn't keep the server from ending. */
function rest(reader: Worker): void {
  if (idle) return void reader.terminate();
  idle = reader;
  reader.unref();
}
