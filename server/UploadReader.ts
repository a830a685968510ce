import { fork } from 'node:child_process';
import { on } from 'node:events';
import { Refusal } from './Refusal.ts';

/**
 * A message from the reading script: the next part of the file, that the file is complete, or why it is refused.
 */
export type ReaderAnswer<Part> = { readonly part: Part } | { readonly refusal: string } | 'DONE';

interface Limits {
  /** Limit of the heap. The whole process may use twice as much. */
  readonly megabytes: number;
  readonly milliseconds: number;
  /** The codes that refuse a file which exceeds the limits. */
  readonly tooLarge: string;
  readonly tooSlow: string;
}

const MOST_AT_ONCE = 3;

/**
 * Reads uploaded files, a few at a time, each with a script in a separate process: even a small file may expand
 * without limit, and a worker thread that runs out of memory can crash the server.
 */
export class UploadReader<Request extends object, Part> {
  readonly #script: URL;
  readonly #limits: Limits;
  readonly #waiting: (() => void)[] = [];
  #reading = 0;

  constructor(script: URL, limits: Limits) {
    this.#script = script;
    this.#limits = limits;
  }

  /** Returns the parts of a file in order. Stops reading when the signal aborts. */
  async read(request: Request, signal?: AbortSignal): Promise<Part[]> {
    if (this.#reading === MOST_AT_ONCE) await new Promise<void>((resolve) => this.#waiting.push(resolve));
    else this.#reading += 1;
    try {
      if (signal?.aborted) throw new NobodyWaits();
      return await this.#start(request, signal);
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else this.#reading -= 1;
    }
  }

  async #start(request: Request, signal: AbortSignal | undefined): Promise<Part[]> {
    const { megabytes, milliseconds, tooLarge, tooSlow } = this.#limits;
    const watch = new URL(`./watchMemory.mjs?megabytes=${2 * megabytes}`, import.meta.url);
    const reader = fork(this.#script, {
      serialization: 'advanced',
      execArgv: [`--max-old-space-size=${megabytes}`, `--import=${watch}`],
      timeout: milliseconds,
      killSignal: 'SIGKILL',
    });
    const stop = () => reader.kill('SIGKILL');
    process.once('exit', stop);
    signal?.addEventListener('abort', stop);
    try {
      const answers = on(reader, 'message', { close: ['close'] });
      // The callback ignores errors: if the process has already ended, the loop below receives no messages.
      reader.send(request, () => undefined);
      const parts: Part[] = [];
      for await (const [message] of answers) {
        const answer: ReaderAnswer<Part> = message;
        if (answer === 'DONE') return parts;
        if ('refusal' in answer) throw new Refusal(422, answer.refusal);
        parts.push(answer.part);
      }
    } finally {
      process.off('exit', stop);
      signal?.removeEventListener('abort', stop);
      stop();
    }
    if (signal?.aborted) throw new NobodyWaits();
    if (reader.signalCode === null) throw new Error(`The reader ended with ${reader.exitCode}.`);
    throw new Refusal(422, reader.signalCode === 'SIGKILL' ? tooSlow : tooLarge);
  }
}

/** The request was aborted by its sender, so this answer reaches nobody. */
class NobodyWaits extends Refusal {
  constructor() {
    super(499, 'REQUEST_CLOSED');
  }
}
