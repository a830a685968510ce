import { fork } from 'node:child_process';
import { on } from 'node:events';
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

/** What stands on each page of an uploaded file. Whatever isn't a readable PDF is refused by name. */
export async function readPdf(bytes: Buffer): Promise<TextLine[][]> {
  if (!bytes.subarray(0, 1024).includes('%PDF-')) throw new Refusal(422, 'PDF_SIGNATURE_INVALID');
  const pages: TextLine[][] = [];
  for await (const answer of readPages({ bytes: new Uint8Array(bytes), mostPages: MOST_PAGES })) {
    if ('code' in answer) throw new Refusal(422, answer.code);
    pages.push(layOutText(answer.runs, answer.pageBox));
  }
  return pages;
}

/** A small file may unfold without end: in a process of its own it takes nobody else along, as a thread would. */
async function* readPages(request: PdfRequest): AsyncGenerator<PdfAnswer> {
  const limit = AbortSignal.timeout(LONGEST_WAIT_MS);
  const reader = fork(new URL('./pdfProcess.mjs', import.meta.url), {
    serialization: 'advanced',
    execArgv: ['--max-old-space-size=2048'],
    signal: limit,
    killSignal: 'SIGKILL',
  });
  const stop = () => reader.kill('SIGKILL');
  process.once('exit', stop);
  // Whoever waits for an answer hears of it, too.
  reader.on('error', () => undefined);
  try {
    const answers = on(reader, 'message', { close: ['disconnect'] });
    reader.send(request);
    for await (const [message] of answers) {
      const answer: PdfAnswer = message;
      yield answer;
      if ('isLast' in answer && answer.isLast) return;
    }
  } catch {
    // Out of time, or never begun.
  } finally {
    process.off('exit', stop);
    stop();
  }
  yield { code: limit.aborted ? 'PDF_PROCESSING_TIMEOUT' : 'PDF_PROCESSING_FAILED' };
}
