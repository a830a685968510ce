import type { ApiPath } from './apiPath.ts';
import type { ServerClient } from './createServerClient.ts';
import type { PrepareSearch } from './findWritten.ts';
import { REQUEST_TIMEOUT_MS } from './requestTimeout.ts';
import { serverClient } from './serverClient.ts';

declare const isServerWrite: unique symbol;

/** A change on the server. Only `serverWrite` makes one, so its body is one that a contract describes. */
export interface ServerWrite {
  readonly method: 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  readonly path: ApiPath;
  readonly body: Record<string, unknown>;
  /** How to learn what became of it when its answer got lost. */
  readonly outcome: Outcome;
  /** How long the server may take to begin its answer. */
  readonly timeoutMs: number;
  /** Where the record lives whose version the body carries. */
  readonly versionOf: ApiPath;
  /** Tells the version that it has led to, where that isn't simply the next one. */
  readonly readVersion: ((answer: unknown) => number) | undefined;
  /** For a creation: what its user calls what it makes, and the page on which he finds that. */
  readonly createdName?: string | undefined;
  readonly pageOf?: ((made: unknown) => string) | undefined;
  readonly [isServerWrite]: true;
}

interface WriteOptions {
  readonly timeoutMs?: number;
  /** Left out where the write goes to the record itself. */
  readonly versionOf?: ApiPath;
  readonly readVersion?: (answer: unknown) => number;
}

/** What is posted below a record names the record, if it carries a version. */
type PostOptions<Input> = string extends keyof Input
  ? [options?: WriteOptions]
  : 'version' extends keyof Input
    ? [options: WriteOptions & { readonly versionOf: ApiPath }]
    : [options?: WriteOptions];

/**
 * 'repeatable' where it may simply be sent again: the server knows it by its id, it changes nothing, or it leads to the
 * same each time, as a removal does. Everything else is looked for in what the server holds.
 */
export type Outcome = PrepareSearch | 'repeatable';

/** For a write whose path says it all. */
export type EmptyInput = Readonly<Record<string, never>>;

/**
 * Names the contract of its body: serverWrite<KvzLabelInput>('PATCH', path, { cableLabelInstalled, version }, outcome).
 * Without the name no body fits, and a misspelt member never does. Every write says how to learn what became of it.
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
  { timeoutMs = REQUEST_TIMEOUT_MS, versionOf = path, readVersion }: WriteOptions = {},
): ServerWrite {
  return { method, path, body, outcome, timeoutMs, versionOf, readVersion } as ServerWrite;
}

interface Options {
  readonly signal?: AbortSignal;
  readonly server?: Pick<ServerClient, 'apiFetch'>;
}

/** Sends a write and gives the answer for a contract to read. Screens have `useServerWrite`, which refreshes them. */
export function sendWrite(
  { method, path, body, timeoutMs }: ServerWrite,
  { signal, server = serverClient }: Options = {},
): Promise<unknown> {
  return server.apiFetch(path, { method, body: JSON.stringify(body), signal, timeoutMs });
}
