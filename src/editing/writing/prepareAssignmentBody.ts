import { z } from 'zod';

type Body = Record<string, unknown>;

const BareAssignments = z.array(
  z.object({
    sourceTubeId: z.string(),
    evsId: z.string().nullish(),
    cassetteId: z.string().nullish(),
    positionId: z.string().nullish(),
    note: z.literal('').nullish(),
    source: z.record(z.string(), z.null().optional()).nullish(),
  }),
);

/**
 * New splices of a POP plan go as bare rows when they say nothing but their position: a plan has thousands. Any other
 * body stays as it is.
 */
export function prepareAssignmentBody(path: string, method: string, body: Body): Body {
  const isCreation = method === 'POST' && /\/pop-splice-plans\/[^/]+\/assignments$/.test(path);
  if (!isCreation || !Array.isArray(body.assignments)) return body;
  // Kept in the caller's body: sent again, it is the same request to the server, and no splice is made twice.
  body.requestId ||= crypto.randomUUID();

  const bare = BareAssignments.safeParse(body.assignments);
  if (!bare.success) return body;
  const { version, requestId, deriveDependencies } = body;
  return {
    version,
    requestId,
    deriveDependencies,
    rows: bare.data.map(({ sourceTubeId, evsId, cassetteId, positionId }) => [
      sourceTubeId,
      evsId ?? null,
      cassetteId ?? null,
      positionId ?? null,
    ]),
  };
}
