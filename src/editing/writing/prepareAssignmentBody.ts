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
 * Shortens new splices of a POP plan to rows of ids, since a plan contains thousands. If a splice contains more
 * than its position, all are sent in full. Returns the body of any other request unchanged.
 */
export function prepareAssignmentBody(path: string, method: string, body: Body): Body {
  const isCreation = method === 'POST' && /\/pop-splice-plans\/[^/]+\/assignments$/.test(path);
  if (!isCreation || !Array.isArray(body.assignments)) return body;
  // Stored in the caller's body, so that a retry sends the same id and the server doesn't create the splices twice.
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
