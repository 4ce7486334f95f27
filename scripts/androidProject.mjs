// Writes the native Android project into android/, anew each time: what we add to it goes into fresh files only.
import { bin, ensureDependencies, run } from './prepare.mjs';

// Gradle builds what is installed, with our changes to it.
await ensureDependencies();
const options = ['--platform', 'android', '--clean', '--no-install', '--skip-dependency-update', 'expo,react-native'];
// Asks nothing where something isn't committed yet: the folder is never part of a commit.
process.exit(await run(bin('expo'), ['prebuild', ...options], { env: { ...process.env, EXPO_NO_GIT_STATUS: '1' } }));
