import { AuthSession } from '../src/core/contracts/accounts.ts';
import { demoPassword } from './demo/demoPassword.ts';

/** An answer with its body read: parsed if it is JSON, otherwise its bytes. */
export interface TestAnswer {
  readonly status: number;
  readonly headers: Headers;
  // biome-ignore lint/suspicious/noExplicitAny: tests read the members they expect, and fail if one is missing.
  readonly body: any;
}

/** Sends requests like a browser, with the session's cookie and CSRF token. */
export class TestClient {
  readonly #api: string;
  #cookie = '';
  #csrfToken = '';

  constructor(address: string) {
    this.#api = `${address}/api`;
  }

  static async signedIn(address: string, login: string): Promise<TestClient> {
    const client = new TestClient(address);
    await client.signIn(login);
    return client;
  }

  async signIn(login: string, password = demoPassword): Promise<AuthSession> {
    const answer = await this.send('POST', '/auth/login', { login, password });
    const session = AuthSession.parse(answer.body);
    this.#cookie = answer.headers.get('Set-Cookie')?.split(';')[0] ?? '';
    this.#csrfToken = session.csrfToken;
    return session;
  }

  get(path: string): Promise<TestAnswer> {
    return this.send('GET', path);
  }

  async send(
    method: string,
    path: string,
    body?: unknown,
    headers: Readonly<Record<string, string>> = {},
  ): Promise<TestAnswer> {
    const answer = await fetch(this.#api + path, {
      method,
      // A connection kept alive would fail the first request after a server restart.
      headers: { Connection: 'close', Cookie: this.#cookie, 'X-CSRF-Token': this.#csrfToken, ...headers },
      body: body instanceof Blob || body === undefined ? body : JSON.stringify(body),
    });
    const isJson = answer.headers.get('Content-Type') === 'application/json';
    const received = isJson ? await answer.json() : Buffer.from(await answer.arrayBuffer());
    return { status: answer.status, headers: answer.headers, body: received };
  }
}
