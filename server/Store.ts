import { randomUUID } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Change } from './Change.ts';
import { LoginLimit } from './LoginLimit.ts';
import type { CompanyRecord, SessionRecord, UserRecord } from './records/people.ts';
import type { ProjectRecord } from './records/project.ts';
import type { ImportRecord } from './records/projectImports.ts';
import { StoredFiles } from './StoredFiles.ts';

// Increment when stored records no longer fit the code: the demo company is then created again.
const format = 20;
const writeDelay = 500;

export interface Records {
  readonly companies: Map<string, CompanyRecord>;
  readonly users: Map<string, UserRecord>;
  readonly sessions: Map<string, SessionRecord>;
  readonly projects: Map<string, ProjectRecord>;
  readonly imports: Map<string, ImportRecord>;
  /** Answers to requests with a `requestId`, by user and id. */
  readonly answeredRequests: Map<string, { readonly content: string; readonly answer: unknown }>;
}

/** All records, in memory. With a path they are also written to one file, shortly after each change. */
export class Store {
  readonly records: Records;
  readonly files: StoredFiles;
  /** Simulates the cloud of every company: `cloudFiles.read(company.id, job.remotePath)`. */
  readonly cloudFiles: StoredFiles;
  readonly loginLimit = new LoginLimit();
  #lastTime: number;
  readonly #path: string | undefined;
  #writeTimer: NodeJS.Timeout | undefined;

  constructor(path: string | undefined, makeRecords: (files: StoredFiles) => Records) {
    this.#path = path;
    this.files = new StoredFiles(path === undefined ? undefined : `${path}.files`);
    this.cloudFiles = new StoredFiles(path === undefined ? undefined : `${path}.cloud`);
    const stored = path === undefined ? undefined : readRecords(path);
    if (stored === undefined) {
      this.files.clear();
      this.cloudFiles.clear();
    }
    this.records = stored?.records ?? makeRecords(this.files);
    this.#lastTime = stored?.lastTime ?? 0;
  }

  /**
   * The current time in milliseconds, always later than any time returned before. Therefore a package contains
   * exactly the writes with an earlier time than its own.
   */
  tick(): number {
    this.#lastTime = Math.max(Date.now(), this.#lastTime + 1);
    return this.#lastTime;
  }

  now(): string {
    return new Date(this.tick()).toISOString();
  }

  changeBy(user: UserRecord): Change {
    return { userId: user.id, at: this.now(), newId: randomUUID };
  }

  /** Call this after each change. The file is written after a short delay. */
  save(): void {
    if (this.#path === undefined) return;
    this.#writeTimer ??= setTimeout(() => this.#write(), writeDelay);
  }

  close(): void {
    if (this.#writeTimer !== undefined) this.#write();
  }

  #write(): void {
    clearTimeout(this.#writeTimer);
    this.#writeTimer = undefined;
    if (this.#path === undefined) return;
    mkdirSync(dirname(this.#path), { recursive: true });
    // Atomic: a crash while writing leaves the previous file intact.
    writeFileSync(
      `${this.#path}.new`,
      toJson({ format, lastTime: this.#lastTime, records: this.records } satisfies StoredRecords),
    );
    renameSync(`${this.#path}.new`, this.#path);
  }
}

interface StoredRecords {
  readonly format: number;
  readonly lastTime: number;
  readonly records: Records;
}

function readRecords(path: string): StoredRecords | undefined {
  if (!existsSync(path)) return undefined;
  const stored: StoredRecords = JSON.parse(readFileSync(path, 'utf8'), reviveMap);
  return stored.format === format ? stored : undefined;
}

/** Serializes records, including their maps, in the format of the data file. */
export function toJson(content: unknown): string {
  return JSON.stringify(content, (_, value) => (value instanceof Map ? { $map: [...value] } : value));
}

function reviveMap(_: string, value: unknown): unknown {
  if (typeof value !== 'object' || value === null || !('$map' in value)) return value;
  return new Map(value.$map as [string, unknown][]);
}
