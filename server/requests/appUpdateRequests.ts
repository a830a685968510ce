import { publicRequest } from '../http/request.ts';

/** Of no use to any build: nothing is offered. */
const nothing = { versionCode: 0, versionName: '', apkUrl: '', forceUpdate: false, releaseNotes: '' };

/** The newest Android package, which only a test can name. */
export const appUpdateRequests = [
  publicRequest('GET /app-update/android', {}, ({ testControls }) => testControls.androidOffer ?? nothing),
];
