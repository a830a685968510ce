import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

/** The bytes of photos and documents, by the id of their record: in a folder, or in memory without one. */
export class StoredFiles {
  readonly #folder: string | undefined;
  readonly #inMemory = new Map<string, Buffer>();

  constructor(folder: string | undefined) {
    this.#folder = folder;
  }

  read(id: string): Buffer | undefined {
    if (this.#folder === undefined) return this.#inMemory.get(id);
    const path = join(this.#folder, id);
    return existsSync(path) ? readFileSync(path) : undefined;
  }

  write(id: string, bytes: Buffer): void {
    if (this.#folder === undefined) {
      this.#inMemory.set(id, bytes);
      return;
    }
    mkdirSync(this.#folder, { recursive: true });
    writeFileSync(join(this.#folder, id), bytes);
  }

  remove(id: string): void {
    this.#inMemory.delete(id);
    if (this.#folder !== undefined) rmSync(join(this.#folder, id), { force: true });
  }

  clear(): void {
    this.#inMemory.clear();
    if (this.#folder !== undefined) rmSync(this.#folder, { recursive: true, force: true });
  }
}
