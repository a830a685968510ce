import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { endBrokenBackups } from './cloud/backUp.ts';
import { hashDemoPassword } from './demo/demoPassword.ts';
import { makeDemoRecords } from './demo/makeDemoRecords.ts';
import { contentSecurityPolicy } from './http/contentSecurityPolicy.ts';
import { type Answer, createApi } from './http/createApi.ts';
import { injectFaults } from './http/injectFaults.ts';
import { readClientFile } from './http/readClientFile.ts';
import { allRequests } from './requests/allRequests.ts';
import { testRequests } from './requests/testRequests.ts';
import { Store } from './Store.ts';
import { TestControls } from './TestControls.ts';

export interface ServerOptions {
  /** A free port if absent. */
  readonly port?: number;
  /** The file that keeps the records across restarts. If absent, they are only kept in memory. */
  readonly dataFile?: string;
  /** The folder with the built client. */
  readonly dist?: string;
  /** The origin at which the built client expects the service, if it isn't this server. */
  readonly apiOrigin?: string;
  /** Enables the test controls below "/api/test/", and allows requests from pages on other local ports. */
  readonly forTests?: boolean;
  /** Creates a handler that replaces the built client for all requests outside "/api". */
  readonly createPages?: (http: Server) => Promise<PageAnswer>;
}

type PageAnswer = (incoming: IncomingMessage, outgoing: ServerResponse) => void;

export interface StartedServer {
  readonly address: string;
  readonly store: Store;
  readonly testControls: TestControls;
  readonly http: Server;
  readonly close: () => Promise<void>;
}

/** Starts the server on the loopback address, with the records of the data file or a new demo company. */
export async function startServer(options: ServerOptions = {}): Promise<StartedServer> {
  const passwordHash = await hashDemoPassword();
  const store = new Store(options.dataFile, (files) => makeDemoRecords(passwordHash, files));
  endBrokenBackups(store);
  const testControls = new TestControls(store);
  const requests = options.forTests ? [...allRequests, ...testRequests] : allRequests;
  const api = injectFaults(createApi(store, testControls, requests), testControls);

  // One URL may list the ids of all of a project's stored objects, and one header describes a photo.
  const http = createServer({ maxHeaderSize: 64 * 1024 }, (incoming, outgoing) => {
    answer(incoming, outgoing).catch(() => outgoing.destroy());
  });
  const answerPage = await options.createPages?.(http);
  const port = await listen(http, options.port ?? 0);

  async function answer(incoming: IncomingMessage, outgoing: ServerResponse): Promise<void> {
    const url = new URL(incoming.url ?? '/', 'http://localhost');
    if (options.forTests && allowLocalPages(incoming, outgoing)) return;
    if (url.pathname.startsWith('/api/')) {
      url.pathname = url.pathname.slice('/api'.length);
      const answered = await api(incoming, url);
      if (answered === 'BREAK_OFF') breakOff(outgoing);
      else if (answered === 'KEEP_WAITING') return;
      else if ('stalled' in answered) sendHalf(outgoing, answered.stalled);
      else send(outgoing, answered);
    } else if (answerPage) {
      answerPage(incoming, outgoing);
    } else {
      outgoing.setHeader('Content-Security-Policy', contentSecurityPolicy(options.apiOrigin));
      send(outgoing, await readClientFile(options.dist ?? 'dist', url.pathname));
    }
  }

  return {
    address: `http://localhost:${port}`,
    store,
    testControls,
    http,
    close: async () => {
      http.closeAllConnections();
      await new Promise((resolve) => http.close(resolve));
      store.close();
    },
  };
}

function send(outgoing: ServerResponse, { status, headers, bytes }: Answer): void {
  outgoing.writeHead(status, { ...headers, 'Content-Length': bytes.length });
  outgoing.end(bytes);
}

function sendHalf(outgoing: ServerResponse, { status, headers, bytes }: Answer): void {
  outgoing.writeHead(status, { ...headers, 'Content-Length': bytes.length });
  outgoing.write(bytes.subarray(0, bytes.length / 2));
}

/** Sends the headers first: if a connection closes without any answer, browsers silently resend the request. */
function breakOff(outgoing: ServerResponse): void {
  outgoing.writeHead(200, { 'Content-Length': 1 }).flushHeaders();
  outgoing.socket?.destroySoon();
}

function listen(http: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    http.once('error', reject);
    http.listen(port, '127.0.0.1', () => {
      const address = http.address();
      resolve(typeof address === 'object' && address !== null ? address.port : port);
    });
  });
}

/**
 * Allows requests from pages on other local ports, where browser tests run. Returns whether this was a preflight
 * request, which is then already answered.
 */
function allowLocalPages(incoming: IncomingMessage, outgoing: ServerResponse): boolean {
  const origin = incoming.headers.origin ?? '';
  if (!/^http:\/\/(localhost|127\.0\.0\.1)(:\d+)?$/.test(origin)) return false;
  outgoing.setHeader('Access-Control-Allow-Origin', origin);
  outgoing.setHeader('Access-Control-Allow-Credentials', 'true');
  outgoing.setHeader('Access-Control-Expose-Headers', 'Retry-After, Content-Disposition');
  outgoing.setHeader('Vary', 'Origin');
  if (incoming.method !== 'OPTIONS') return false;
  outgoing.setHeader('Access-Control-Allow-Methods', 'GET, POST, PATCH, PUT, DELETE');
  outgoing.setHeader(
    'Access-Control-Allow-Headers',
    incoming.headers['access-control-request-headers'] ?? 'Content-Type, X-CSRF-Token',
  );
  outgoing.writeHead(204).end();
  return true;
}
