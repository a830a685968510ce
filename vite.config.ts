import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { applicationShell } from './scripts/applicationShell.mjs';

// What changes seldom stands apart from what changes with every release, so that an update costs little.
const chunks = [
  { name: 'localization', test: /node_modules[\\/]i18next[\\/]/ },
  { name: 'query', test: /node_modules[\\/]@tanstack[\\/]/ },
  { name: 'validation', test: /node_modules[\\/]zod[\\/]/ },
  { name: 'translations', test: /src[\\/]translations[\\/]/ },
  {
    name: 'framework',
    test: /node_modules[\\/](react|react-dom|react-router|scheduler|cookie|set-cookie-parser)[\\/]/,
  },
];

// API_ORIGIN names the server when the client is served from elsewhere; empty means the page's own origin.
export default defineConfig({
  plugins: [react(), applicationShell()],
  define: { __API_ORIGIN__: JSON.stringify((process.env.API_ORIGIN ?? '').replace(/\/+$/, '')) },
  build: {
    target: 'es2023',
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1200,
    rolldownOptions: { output: { codeSplitting: { groups: chunks } } },
  },
});
