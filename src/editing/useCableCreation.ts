import { hashKey } from '@tanstack/react-query';
import { useState } from 'react';
import { z } from 'zod';
import { ApiError } from '../core/api/ApiError.ts';
import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import { collectAllPages } from '../core/api/collectAllPages.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../core/api/serverWrite.ts';
import { CableConnection, type PopCableInput } from '../core/contracts/cables.ts';
import { useRezizMutation } from './useRezizMutation.ts';
import type { WriteCallbacks } from './useServerWrite.ts';

/**
 * The write that lays a new cable. The same input keeps its line identifier until the cable is there, so that no lost
 * answer ever lays a second one; changed input is another cable.
 */
export function useCableCreation<Input extends Partial<PopCableInput>>(projectId: string, path: ApiPath) {
  const [identifiers] = useState(() => new Map<string, string>());
  const [laid, setLaid] = useState<Input>();
  const write = useRezizMutation((sent) => layCable(projectId, sent));

  function lay(input: Input, then: WriteCallbacks = {}) {
    const key = hashKey([path, input]);
    const lineIdentifier = input.lineIdentifier ?? identifiers.get(key) ?? crypto.randomUUID();
    identifiers.set(key, lineIdentifier);
    write.mutate(serverWrite<Input>('POST', path, { ...input, lineIdentifier }), {
      ...then,
      onSuccess(answer) {
        identifiers.delete(key);
        setLaid(input);
        then.onSuccess?.(answer);
      },
    });
  }

  return {
    write,
    lay,
    /** What the last cable was laid with; the form goes on from there. */
    laid,
  };
}

/** A refused cable that is there all the same was laid by an earlier attempt. */
async function layCable(projectId: string, write: ServerWrite): Promise<unknown> {
  try {
    return await sendWrite(write);
  } catch (error) {
    if (!(error instanceof ApiError) || error.status !== 409) throw error;
    const cables = z.array(LaidCable).parse(await collectAllPages(apiPath`/projects/${projectId}/cables`));
    const laid = cables.find((cable) => isSameCable(cable, write.body));
    if (laid === undefined) throw error;
    return laid;
  }
}

const LaidCable = CableConnection.pick({
  lineIdentifier: true,
  rezizCount: true,
  cableColor: true,
  cableDesignation: true,
}).loose();

function isSameCable(laid: z.infer<typeof LaidCable>, sent: ServerWrite['body']): boolean {
  const names = ['lineIdentifier', 'rezizCount', 'cableColor', 'cableDesignation'] as const;
  return names.every((name) => (laid[name] ?? null) === (sent[name] ?? null));
}
