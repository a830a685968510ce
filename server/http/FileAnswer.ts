/** An answer that is a file instead of JSON. */
export class FileAnswer {
  readonly bytes: Buffer;
  readonly headers: Readonly<Record<string, string>>;
  readonly status: number;

  constructor(bytes: Buffer, type: string, headers: Readonly<Record<string, string>> = {}, status = 200) {
    this.bytes = bytes;
    this.headers = { 'Content-Type': type, ...headers };
    this.status = status;
  }
}
