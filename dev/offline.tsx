import { openDevice } from './offline/openDevice.ts';

window.device = openDevice();
