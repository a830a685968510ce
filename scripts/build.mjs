import { buildClient, ensurePackages } from './prepare.mjs';

ensurePackages();
buildClient();
