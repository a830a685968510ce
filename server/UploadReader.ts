import { fork } from 'node:child_process';
import { on } from 'node:events';
import { Refusal } from './Refusal.ts';

/** What a script tells of a file: part after part and then that these are all, or why it refuses the file. */
export type ReaderAnswer<Part> = { readonly part: Part } | { readonly refusal: string } | 'DONE';

interface Limits {
  readonly megabytes: number;
  readonly milliseconds: number;
  /** The codes that refuse a file which needs more. */
  readonly tooLarge: string;
  readonly tooSlow: string;
}

/**
 * Reads uploaded files, one at a time, each by a script in a process of its own: a small file may unfold without end, and a
 * thread that runs out of memory can take the server along.
 */
export class UploadReader<Request extends object, Part> {
  readonly #script: URL;
  readonly #limits: Limits;
  #lastRead: Promise<unknown> = Promise.resolve();

  constructor(script: URL, limits: Limits) {
    this.#script = script;
    this.#limits = limits;
  }

  /** Takes each part as it comes, so that a long file doesn't hold up the server at its end. */
  read<Result>(request: Request, take: (part: Part) => Result): Promise<Result[]> {
    const results = this.#lastRead.then(() => this.#start(request, take));
    this.#lastRead = results.catch(() => undefined);
    return results;
  }

  async #start<Result>(request: Request, take: (part: Part) => Result): Promise<Result[]> {
    const { megabytes, milliseconds, tooLarge, tooSlow } = this.#limits;
    const reader = fork(this.#script, {
      serialization: 'advanced',
      execArgv: [`--max-old-space-size=${megabytes}`],
      timeout: milliseconds,
      killSignal: 'SIGKILL',
    });
    const stop = () => reader.kill('SIGKILL');
    process.once('exit', stop);
    try {
      const answers = on(reader, 'message', { close: ['close'] });
      // Where it has ended before, there are no answers.
      reader.send(request, () => undefined);
      const results: Result[] = [];
      for await (const [message] of answers) {
        const answer: ReaderAnswer<Part> = message;
        if (answer === 'DONE') return results;
        if ('refusal' in answer) throw new Refusal(422, answer.refusal);
        results.push(take(answer.part));
      }
    } finally {
      process.off('exit', stop);
      stop();
    }
    if (reader.signalCode === null) throw new Error(`The reader ended with ${reader.exitCode}.`);
    throw new Refusal(422, reader.signalCode === 'SIGKILL' ? tooSlow : tooLarge);
  }
}
