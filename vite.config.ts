import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { applicationShell } from './scripts/applicationShell.mjs';
import { pdfFiles } from './scripts/pdfFiles.mjs';

// What changes seldom stands apart from what changes with every release, so that an update costs little.
const chunks = [
  // What the page asks server and device before everything else is there.
  { name: 'reads', test: /beginReads|api[\\/]prefetch|createVaultDatabase/, priority: 1 },
  { name: 'localization', test: /node_modules[\\/]i18next[\\/]/ },
  { name: 'query', test: /node_modules[\\/]@tanstack[\\/]/ },
  // With the library's settings, which have to hold before any chunk makes a contract.
  { name: 'validation', test: /node_modules[\\/]zod[\\/]|configureContracts/ },
  { name: 'pdf', test: /node_modules[\\/]pdfjs-dist[\\/]/ },
  { name: 'translations', test: /src[\\/]translations[\\/]/ },
  {
    name: 'framework',
    test: /node_modules[\\/](react|react-dom|react-router|scheduler|cookie|set-cookie-parser)[\\/]/,
  },
  // All else that the first screen needs comes in one file.
  { name: 'start', tags: ['$initial' as const], test: /[\\/](src[\\/].+|node_modules)[\\/]/ },
];

// API_ORIGIN names the server when the client is served from elsewhere; empty means the page's own origin.
// MAP_ORIGIN names the public map service that addresses link to.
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
    // Only browsers too old for anything else here would need it.
    modulePreload: { polyfill: false },
    rolldownOptions: { output: { codeSplitting: { groups: chunks } } },
  },
});
