import { closeSync, existsSync, mkdirSync, openSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';

/**
 * The bytes of photos and documents, in a folder, or in memory if there is no folder. Devices choose the ids, so an
 * id is unique only within its project.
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
    const name = join(projectId, id);
    if (this.#folder === undefined) {
      this.#inMemory.set(name, bytes);
      return;
    }
    const path = join(this.#folder, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, bytes);
  }

  /** Writes a file part by part, since it may be too large for memory. Returns its length. */
  async writeParts(
    projectId: string,
    id: string,
    make: (write: (part: Uint8Array) => void) => Promise<void>,
  ): Promise<number> {
    if (this.#folder === undefined) {
      const parts: Uint8Array[] = [];
      await make((part) => parts.push(part));
      const bytes = Buffer.concat(parts);
      this.write(projectId, id, bytes);
      return bytes.length;
    }
    const path = join(this.#folder, projectId, id);
    mkdirSync(dirname(path), { recursive: true });
    const file = openSync(path, 'w');
    let length = 0;
    try {
      await make((part) => {
        writeFileSync(file, part);
        length += part.length;
      });
      return length;
    } catch (error) {
      rmSync(path);
      throw error;
    } finally {
      closeSync(file);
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
