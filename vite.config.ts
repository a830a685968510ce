import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { applicationShell } from './scripts/applicationShell.mjs';
import { pdfFiles } from './scripts/pdfFiles.mjs';

// Code that rarely changes is kept apart from code that changes with each release, so that an update downloads
// little.
const chunks = [
  // Requests the session and opens the device's database before everything else has loaded.
  { name: 'reads', test: /beginReads|api[\\/]prefetch|createVaultDatabase/, priority: 1 },
  { name: 'localization', test: /node_modules[\\/]i18next[\\/]/ },
  { name: 'query', test: /node_modules[\\/]@tanstack[\\/]/ },
  // Includes the library's settings, which must apply before any chunk creates a schema.
  { name: 'validation', test: /node_modules[\\/]zod[\\/]|configureContracts/ },
  { name: 'pdf', test: /node_modules[\\/]pdfjs-dist[\\/]/ },
  { name: 'translations', test: /src[\\/]translations[\\/]/ },
  {
    name: 'framework',
    test: /node_modules[\\/](react|react-dom|react-router|scheduler|cookie|set-cookie-parser)[\\/]/,
  },
  // All other code for the first screen, in one file.
  { name: 'start', tags: ['$initial' as const], test: /[\\/](src[\\/].+|node_modules)[\\/]/ },
];

// API_ORIGIN is the server's origin if the client is served from another one. If empty, it is the page's own
// origin. MAP_ORIGIN is the public map service to which addresses link.
const originOf = (setting: string) => JSON.stringify(setting.replace(/\/+$/, ''));

export default defineConfig({
  plugins: [react(), pdfFiles(), applicationShell()],
  define: {
    __API_ORIGIN__: originOf(process.env.API_ORIGIN ?? ''),
    __MAP_ORIGIN__: originOf(process.env.MAP_ORIGIN ?? 'https://www.google.com'),
  },
  build: {
    target: 'es2023',
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1200,
    // Only Safari 16 lacks preloading. It loads these files a little later.
    modulePreload: { polyfill: false },
    rolldownOptions: { output: { codeSplitting: { groups: chunks } } },
  },
});
