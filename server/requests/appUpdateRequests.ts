import { publicRequest } from '../http/request.ts';

/** Version 0 is older than any installed build, so no update is offered. */
const nothing = { versionCode: 0, versionName: '', apkUrl: '', forceUpdate: false, releaseNotes: '' };

/** The latest Android package. Only tests can offer one. */
export const appUpdateRequests = [
  publicRequest('GET /app-update/android', {}, ({ testControls }) => testControls.androidOffer ?? nothing),
];
