/*
 * Starts the server with the host and port from the environment and prints its address, or exits
 * with a short message when the store or the port is already taken.
 */
import { startServer } from './serve.ts';
import { recordSettings } from './settings.ts';
import { StoreInUse } from './store.ts';

const { HOST: host = '127.0.0.1', PORT = '4600' } = process.env;

const { port } = await startServer({ ...recordSettings(), host, port: Number(PORT) }).catch(
  (error: NodeJS.ErrnoException) => {
    if (error instanceof StoreInUse) console.error(error.message);
    else if (error.code !== 'EADDRINUSE') throw error;
    else console.error(`Port ${PORT} is in use. Choose another one: PORT=4700 npm start`);
    process.exit(1);
  },
);

// An IPv6 host contains colons and needs brackets before the port.
console.log(`Ostrel runs at http://${host.includes(':') ? `[${host}]` : host}:${port}`);
console.log('Sign in as "demo" with the password "demo", unless DEMO_PASSWORD set another.');
