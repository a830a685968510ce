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
  /** A free one unless given. */
  readonly port?: number;
  /** Where the records survive a restart; without it they live in memory. */
  readonly dataFile?: string;
  /** The folder of the built client. */
  readonly dist?: string;
  /** Where the built client expects the service, unless that is here. */
  readonly apiOrigin?: string;
  /** Lets tests disturb requests below "/api/test/", and browser pages of other local ports in. */
  readonly forTests?: boolean;
  /** Makes what answers everything outside "/api" in place of the built client. */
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

/** Starts the server on the loopback address with the demo company, or with what the data file holds. */
export async function startServer(options: ServerOptions = {}): Promise<StartedServer> {
  const passwordHash = await hashDemoPassword();
  const store = new Store(options.dataFile, (files) => makeDemoRecords(passwordHash, files));
  endBrokenBackups(store);
  const testControls = new TestControls(store);
  const requests = options.forTests ? [...allRequests, ...testRequests] : allRequests;
  const api = injectFaults(createApi(store, testControls, requests), testControls);

  // The ids of a project's stored objects travel in one address, a photo's description in one header.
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

/** In the middle of the answer: without its beginning, a browser would quietly send the request again by itself. */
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

/** Tests in a browser run on a port of their own. True when the browser only asked whether it may. */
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
