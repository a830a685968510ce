/** An answer that is a file instead of JSON. */
export class FileAnswer {
  readonly bytes: Buffer;
  readonly headers: Readonly<Record<string, string>>;

  constructor(bytes: Buffer, type: string, headers: Readonly<Record<string, string>> = {}) {
    this.bytes = bytes;
    this.headers = { 'Content-Type': type, ...headers };
  }
}
