import type { ApiPath } from './apiPath.ts';
import type { ServerClient } from './createServerClient.ts';
import type { PrepareSearch } from './sendCreation.ts';
import { serverClient } from './serverClient.ts';

declare const isServerWrite: unique symbol;

/** A change on the server. Only `serverWrite` makes one, so its body is one that a contract describes. */
export interface ServerWrite {
  readonly method: 'POST' | 'PATCH' | 'PUT' | 'DELETE';
  readonly path: ApiPath;
  readonly body: Record<string, unknown>;
  /** For a creation that the server wouldn't recognise if it came twice. */
  readonly search?: PrepareSearch;
  readonly [isServerWrite]: true;
}

/** For a write whose path says it all. */
export type EmptyInput = Readonly<Record<string, never>>;

/**
 * Names the contract of its body: serverWrite<KvzLabelInput>('PATCH', path, { cableLabelInstalled, version }).
 * Without the name no body fits, and a misspelt member never does.
 */
export function serverWrite<Input extends Record<string, unknown> = never>(
  method: ServerWrite['method'],
  path: ApiPath,
  body: NoInfer<Input>,
  search?: PrepareSearch,
): ServerWrite {
  return { method, path, body, search } as ServerWrite;
}

interface Options {
  readonly signal?: AbortSignal;
  readonly server?: Pick<ServerClient, 'apiFetch'>;
}

/** Sends a write and gives the answer for a contract to read. Screens have `useServerWrite`, which refreshes them. */
export function sendWrite(
  { method, path, body }: ServerWrite,
  { signal, server = serverClient }: Options = {},
): Promise<unknown> {
  return server.apiFetch(path, { method, body: JSON.stringify(body), signal });
}
