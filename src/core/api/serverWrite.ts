import type { QueryClient } from '@tanstack/react-query';
import type { ApiPath } from './apiPath.ts';
import type { ServerClient } from './createServerClient.ts';
import type { PrepareSearch } from './findWritten.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { serverClient } from './serverClient.ts';

declare const isServerWrite: unique symbol;

/** A change to be made on the server. Only `serverWrite` can create one, so that each body follows a contract. */
export interface ServerWrite {
  readonly method: 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  readonly path: ApiPath;
  readonly body: Record<string, unknown>;
  /** How to find out what became of the write if its answer was lost. */
  readonly outcome: Outcome;
  /** See `timeoutMs` of `ApiRequest`. */
  readonly timeoutMs: number;
  /** The path of the record whose version is in the body. */
  readonly versionOf: ApiPath;
  /** Returns the record's new version from the answer. Undefined if that is simply the next number. */
  readonly readVersion: ((answer: unknown) => number) | undefined;
  /** Runs before the write is sent, also when the user repeats it. Throws if it must not be sent any more. */
  readonly checkBefore: ((cache: QueryClient) => Promise<void>) | undefined;
  /** Whether it only asks the server something, as a preview does. If it fails, nothing is lost. */
  readonly changesNothing: boolean;
  /** For creations: the name that the user gave the new record, and the page that shows it. */
  readonly createdName?: string | undefined;
  readonly pageOf?: ((made: unknown) => string) | undefined;
  readonly [isServerWrite]: true;
}

interface WriteOptions {
  readonly timeoutMs?: number;
  /** The write's own path by default. */
  readonly versionOf?: ApiPath;
  readonly readVersion?: (answer: unknown) => number;
  readonly checkBefore?: ServerWrite['checkBefore'];
  readonly changesNothing?: boolean;
}

/** A POST with a version in its body must name the record of that version, since its path is below that record. */
type PostOptions<Input> = string extends keyof Input
  ? [options?: WriteOptions]
  : 'version' extends keyof Input
    ? [options: WriteOptions & { readonly versionOf: ApiPath }]
    : [options?: WriteOptions];

/**
 * 'repeatable' if the write can safely be sent again: the server recognizes its id, it changes nothing, or it is
 * idempotent, like a removal. For all other writes, a search for what the server has stored.
 */
export type Outcome = PrepareSearch | 'repeatable';

/** For writes whose path contains everything. */
export type EmptyInput = Readonly<Record<string, never>>;

/**
 * Creates a write. The type argument is the contract of the body; without it, no body compiles:
 * serverWrite<KvzLabelInput>('PATCH', path, { cableLabelInstalled, version }, outcome).
 */
export function serverWrite<Input extends Record<string, unknown> = never>(
  method: 'PATCH' | 'DELETE',
  path: ApiPath,
  body: NoInfer<Input>,
  outcome: Outcome,
  options?: WriteOptions,
): ServerWrite;
export function serverWrite<Input extends Record<string, unknown> = never>(
  method: ServerWrite['method'],
  path: ApiPath,
  body: NoInfer<Input>,
  outcome: Outcome,
  ...options: PostOptions<Input>
): ServerWrite;
export function serverWrite(
  method: ServerWrite['method'],
  path: ApiPath,
  body: ServerWrite['body'],
  outcome: Outcome,
  {
    timeoutMs = REQUEST_TIMEOUT_MS,
    versionOf = path,
    readVersion,
    checkBefore,
    changesNothing = false,
  }: WriteOptions = {},
): ServerWrite {
  const options = { timeoutMs, versionOf, readVersion, checkBefore, changesNothing };
  return { method, path, body, outcome, ...options } as ServerWrite;
}

interface Options {
  readonly signal?: AbortSignal;
  readonly server?: Pick<ServerClient, 'apiFetch'>;
}

/**
 * Sends a write and returns the answer, which the caller validates. Screens use `useServerWrite`, which refreshes
 * their data.
 */
export function sendWrite(
  { method, path, body, timeoutMs }: ServerWrite,
  { signal, server = serverClient }: Options = {},
): Promise<unknown> {
  return server.apiFetch(path, { method, body: JSON.stringify(body), signal, timeoutMs });
}
