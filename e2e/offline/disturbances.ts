import type { StartedServer } from '../../server/startServer.ts';
import type { Random } from './createRandom.ts';

type Disturb = (testControls: StartedServer['testControls'], random: Random) => void;

const PATHS = [
  '/auth/me$',
  '/projects/[^/]+$',
  '/offline/status$',
  '/offline/batch$',
  '/offline/batch$',
  '/offline/package',
  '/work$',
  '/upload$',
  '/remove$',
];

/** Refusals that don't depend on what was sent. */
const refusals = [
  { status: 400 },
  { status: 403 },
  { status: 404 },
  { status: 413 },
  { status: 500, code: 'SERVER_ERROR' },
  { status: 502 },
  { status: 503, code: 'SERVER_ERROR' },
  { status: 429, code: 'RATE_LIMITED', retryAfter: 20 },
  { status: 403, code: 'CSRF_INVALID' },
];

/** Failures in which the server still reports everything that it has done. */
export const gentleDisturbances: readonly Disturb[] = [
  (testControls, random) =>
    testControls.injectFault({
      path: random.pick(PATHS),
      times: random.pick([1, 2, 5]),
      what: { type: 'REFUSE', ...random.pick(refusals) },
    }),
  ...[
    { status: 500 },
    { status: 503, code: 'SERVER_ERROR' },
    { status: 429 },
    { status: 409, code: 'OFFLINE_DEPENDENCY_PENDING' },
  ].map(
    (refusal): Disturb =>
      (testControls, random) =>
        testControls.refuseOperations({ times: random.pick([1, 3]), ...refusal }),
  ),
  (testControls, random) => testControls.holdPhotos(random.pick(['PENDING', null])),
  (testControls, random) =>
    testControls.injectFault({
      path: random.pick(PATHS),
      what: { type: 'DELAY', milliseconds: random.pick([50, 200]) },
    }),
];

/** Failures that leave the device uncertain whether its work was stored. */
export const roughDisturbances: readonly Disturb[] = [
  ...(['LOSE_ANSWER', 'LOSE_ANSWER', 'HANG_UP', 'NEVER_ANSWER'] as const).map(
    (type): Disturb =>
      (testControls, random) =>
        testControls.injectFault({ path: random.pick(PATHS), times: random.pick([1, 2]), what: { type } }),
  ),
  (testControls, random) =>
    testControls.injectFault({
      path: random.pick(PATHS),
      times: random.pick([1, 3]),
      what: { type: 'PRETEND', body: random.pick(['HTML', 'EMPTY_OBJECT']) },
    }),
  (testControls) => testControls.omitResult(),
];
