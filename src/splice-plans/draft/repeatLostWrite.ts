import { hashKey } from '@tanstack/react-query';
import type { ServerWrite } from '../../core/api/serverWrite.ts';
import { canRepeat } from '../../editing/canRepeat.ts';

interface LastWrite {
  readonly error: unknown;
  readonly variables: ServerWrite | undefined;
}

/**
 * What to send: where the last write got no answer and this one says the same, the last one itself, so that the server
 * knows it again and plans nothing twice.
 */
export function repeatLostWrite({ error, variables: last }: LastWrite, next: ServerWrite): ServerWrite {
  return last && canRepeat(error) && contentOf(last) === contentOf(next) ? last : next;
}

function contentOf({ method, path, body: { version, requestId, ...content } }: ServerWrite): string {
  return hashKey([method, path, content]);
}
