import {
  closeSync,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';

/**
 * The bytes of photos and documents, in a folder, or in memory without one. Devices choose the ids, so that one is
 * unique only within its project.
 */
export class StoredFiles {
  readonly #folder: string | undefined;
  readonly #inMemory = new Map<string, Buffer>();

  constructor(folder: string | undefined) {
    this.#folder = folder;
  }

  read(projectId: string, id: string): Buffer | undefined {
    const name = join(projectId, id);
    if (this.#folder === undefined) return this.#inMemory.get(name);
    const path = join(this.#folder, name);
    return existsSync(path) ? readFileSync(path) : undefined;
  }

  write(projectId: string, id: string, bytes: Buffer): void {
    this.writeParts(projectId, id, [bytes]);
  }

  /** Large files come in parts, so that they needn't be in memory a second time. */
  writeParts(projectId: string, id: string, parts: readonly Uint8Array[]): void {
    const name = join(projectId, id);
    if (this.#folder === undefined) {
      this.#inMemory.set(name, Buffer.concat(parts));
      return;
    }
    const path = join(this.#folder, name);
    mkdirSync(dirname(path), { recursive: true });
    // On a full disk the former file stays whole.
    const file = openSync(`${path}.new`, 'w');
    try {
      for (const part of parts) writeFileSync(file, part);
      renameSync(`${path}.new`, path);
    } finally {
      closeSync(file);
      rmSync(`${path}.new`, { force: true });
    }
  }

  remove(projectId: string, id: string): void {
    const name = join(projectId, id);
    this.#inMemory.delete(name);
    if (this.#folder !== undefined) rmSync(join(this.#folder, name), { force: true });
  }

  clear(): void {
    this.#inMemory.clear();
    if (this.#folder !== undefined) rmSync(this.#folder, { recursive: true, force: true });
  }
}
