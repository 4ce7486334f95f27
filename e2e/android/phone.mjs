// A phone without a phone: runs what goes into the Android package in a world of its own, with stand-ins for what React
// Native's native side gives. They offer what the sources of the linked packages declare, and nothing else.
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import vm from 'node:vm';
import { deviceIn } from './device.mjs';
import { readNatives } from './natives.mjs';
import { createNetwork } from './network.mjs';
import { createPlayers } from './player.mjs';
import { openShelf } from './sqlite.mjs';
import { createViews } from './views.mjs';
import { startInterfaceThread } from './worklets.mjs';

const SCREEN = { width: 412, height: 915, scale: 2.625, fontScale: 1 };
/** The phone's JavaScript engine lacks them. */
const UNKNOWN = ['WebAssembly', 'SharedArrayBuffer', 'Atomics'];
const UNKNOWN_INTL = [
  'DisplayNames',
  'DurationFormat',
  'ListFormat',
  'Locale',
  'PluralRules',
  'RelativeTimeFormat',
  'Segmenter',
];

const constantly = (value) => () => value;

/** What the app has stored; a phone that is given the shelf of an earlier one starts with it. */
export const newShelf = () => ({ plain: new Map(), secure: new Map(), files: new Map() });

function createWorld() {
  const context = vm.createContext({});
  const world = vm.runInContext('globalThis', context);
  for (const name of UNKNOWN) delete world[name];
  for (const name of UNKNOWN_INTL) delete world.Intl[name];
  world.global = world;
  world.TextEncoder = TextEncoder;
  return { context, world };
}

/** Evaluated inside the app's world. */
function addExpoClasses() {
  class EventEmitter {
    listeners = {};
    addListener(name, listener) {
      this.listeners[name] ??= new Set();
      this.listeners[name].add(listener);
      return { remove: () => this.removeListener(name, listener) };
    }
    removeListener(name, listener) {
      this.listeners[name]?.delete(listener);
    }
    removeAllListeners(name) {
      delete this.listeners[name];
    }
    emit(name, ...values) {
      for (const listener of [...(this.listeners[name] ?? [])]) listener(...values);
    }
    listenerCount(name) {
      return this.listeners[name]?.size ?? 0;
    }
  }
  class NativeModule extends EventEmitter {}
  class SharedObject extends EventEmitter {
    release() {}
  }
  class SharedRef extends SharedObject {}
  globalThis.expo = { EventEmitter, NativeModule, SharedObject, SharedRef };
}

/** The app's timers. While it is out of sight they rest; what was due meanwhile happens on its return. */
function createTimers(run) {
  let isResting = false;
  const overdue = new Map();
  const start =
    (begin) =>
    (work, delay, ...values) => {
      const timer = begin(() => {
        if (isResting) overdue.set(id, () => work(...values));
        else run(() => work(...values));
      }, delay);
      const id = Number(timer);
      return id;
    };
  const stop = (id) => {
    overdue.delete(id);
    clearTimeout(id);
  };
  return {
    members: {
      setTimeout: start(setTimeout),
      setInterval: start(setInterval),
      requestAnimationFrame: (work) => start(setTimeout)(() => work(performance.now()), 16),
      clearTimeout: stop,
      clearInterval: stop,
      cancelAnimationFrame: stop,
    },
    setResting(value) {
      isResting = value;
      if (isResting) return;
      const due = [...overdue.values()];
      overdue.clear();
      for (const work of due) run(work);
    },
  };
}

const eventsOf = (names) =>
  Object.fromEntries(
    names.map((name) => [name.replace(/^on/, 'top'), { registrationName: name.replace(/^top/, 'on') }]),
  );

/**
 * @param app the folder that `expo export:embed` filled: `index.android.bundle` and `res`.
 * @param services the address of the server that plays the app's hosts.
 * @param isInBackground the system starts the app for a task, without drawing it.
 * @param search the address of a page of the gallery, in a build that has one.
 */
export async function startPhone({ root, app, services, shelf = newShelf(), isInBackground = false, search = '' }) {
  const natives = readNatives(root);
  const { context, world } = createWorld();
  const inWorld = (work) => vm.runInContext(`(${work})`, context);
  inWorld(addExpoClasses)();
  const calls = [];
  const errors = [];
  const rejections = [];
  const log = [];
  const requests = [];
  const unknown = new Set();
  const callable = new Map();

  const run = (work) => {
    try {
      return work();
    } catch (error) {
      errors.push(error);
    }
  };
  /** Functions for the app to call: what they throw are errors to it, too. */
  const guard = inWorld((work) => (...values) => {
    try {
      return work(...values);
    } catch (error) {
      throw error instanceof Error ? error : Object.assign(new Error(error.message), { stack: error.stack });
    }
  });
  const guarded = (members) =>
    Object.fromEntries(
      Object.entries(members).map(([name, value]) => [name, typeof value === 'function' ? guard(value) : value]),
    );

  const network = createNetwork(services, requests);
  const players = createPlayers({ network, emitTo: (...event) => views.emit(...event) });
  const views = createViews({ context, screen: SCREEN, run, calls, onMount: players.mount });
  const timers = createTimers(run);

  /** A file of the package, by its name without the ending. */
  function resource(name) {
    const folder = path.join(app, 'res');
    const file = readdirSync(folder, { recursive: true }).find((each) => path.parse(each).name === name);
    if (!file) throw new Error(`no resource ${name}`);
    return readFileSync(path.join(folder, file));
  }
  const answers = inWorld(deviceIn)({
    shelf,
    openDatabase: await openShelf(shelf.files),
    network,
    players,
    // The device's own side goes on when the app's timers rest.
    setTimeout,
    resource,
    screen: SCREEN,
    isInBackground,
  });
  const flags = readFileSync(
    path.join(root, 'node_modules/react-native/src/private/featureflags/ReactNativeFeatureFlags.js'),
    'utf8',
  );
  answers.react.NativeReactNativeFeatureFlagsCxx = Object.fromEntries(
    [...flags.matchAll(/createNativeFlagGetter\('(\w+)', (true|false)/g)].map(([, name, value]) => [
      name,
      () => value === 'true',
    ]),
  );
  answers.react.NativeDOMCxx = views.document;

  const promised = inWorld((value) => Promise.resolve(value));
  /** A module with the members that its sources declare; those without an answer of their own are noted and do nothing. */
  const moduleOf = (name, declared, target) =>
    new Proxy(target, {
      get(_, member) {
        if (typeof member !== 'string' || member in target) return target[member];
        if (!(member in declared)) {
          unknown.add(`${name}.${member}`);
          return undefined;
        }
        target[member] = (...values) => {
          calls.push([`${name}.${member}`, ...values]);
          return declared[member] ? promised(null) : undefined;
        };
        return target[member];
      },
    });
  const lazily = (make) => {
    const made = new Map();
    return (name) => {
      if (typeof name !== 'string') return undefined;
      if (!made.has(name)) made.set(name, make(name));
      if (!made.get(name)) unknown.add(name);
      return made.get(name);
    };
  };

  const reactModule = lazily((name) => {
    const declared = natives.react[name] ?? (answers.react[name] && {});
    return declared ? moduleOf(name, declared, { getConstants: () => ({}), ...answers.react[name] }) : null;
  });
  const newClass = inWorld(() => class extends expo.SharedObject {});
  const expoModule = lazily((name) => {
    const module = natives.expo[name];
    if (!module) return undefined;
    const classes = Object.fromEntries(Object.keys(module.classes).map((each) => [each, newClass()]));
    const target = Object.assign(new world.expo.NativeModule(), { __expo_module_name__: name, ViewPrototypes: {} });
    return moduleOf(name, module.functions, Object.assign(target, classes, answers.expo[name]));
  });

  Object.assign(world, {
    location: search ? { search } : undefined,
    nativeLoggingHook: (message, level) => log.push([['log', 'info', 'warn', 'error'][level], message]),
    nativePerformanceNow: () => performance.now(),
    ...timers.members,
    HermesInternal: { getRuntimeProperties: () => ({}), hasPromise: () => true },
    RN$Bridgeless: true,
    RN$registerCallableModule: (name, make) => callable.set(name, make),
    RN$handleException: (error, isFatal) => {
      if (isFatal) errors.push(error);
      return true;
    },
    __turboModuleProxy: reactModule,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => reactModule(name) }),
    nativeFabricUIManager: guarded(views.manager),
    // Views that are declared in native code alone tell their props through these.
    __nativeComponentRegistry__hasComponent: (name) => name in natives.views || natives.generatedViews.includes(name),
    RN$LegacyInterop_UIManager_getConstants: constantly({ genericDirectEventTypes: {}, genericBubblingEventTypes: {} }),
    RN$LegacyInterop_UIManager_getDefaultEventTypes: constantly({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager(name) {
      const view = natives.views[name];
      if (!view) return void unknown.add(`view ${name}`);
      const NativeProps = Object.fromEntries(view.props.map((prop) => [prop, 'any']));
      return { NativeProps, directEventTypes: eventsOf(view.events), bubblingEventTypes: {}, Commands: {} };
    },
  });
  Object.assign(world.expo, {
    modules: new Proxy({}, { get: (_, name) => expoModule(name) }),
    getViewConfig(name) {
      const [view] = Object.values(natives.expo[name]?.views ?? {});
      if (!view) return void unknown.add(`view ${name}`);
      return {
        validAttributes: Object.fromEntries(view.props.map((prop) => [prop, true])),
        directEventTypes: eventsOf(view.events),
      };
    },
    uuidv4: answers.expo.ExpoCrypto.randomUUID,
    reloadAppAsync: async () => calls.push(['reload']),
  });
  const animations = { getSettledUpdates: () => [], registerEventHandler: () => 1, registerSensor: () => -1 };
  world.__reanimatedModuleProxy = moduleOf('Reanimated', new Proxy({}, { has: () => true }), animations);
  world.__workletsModuleProxy = guarded(
    startInterfaceThread({ root, app: { context, world }, ui: createWorld(), run, screen: SCREEN }),
  );

  process.on('unhandledRejection', (error) => rejections.push(error));
  const code = readFileSync(path.join(app, 'index.android.bundle'), 'utf8');
  run(() => vm.runInContext(code, context, { filename: 'index.android.bundle' }));
  let rootTag = 1;
  const openWindow = () =>
    run(() => world.RN$AppRegistry.runApplication('main', { rootTag, initialProps: {}, fabric: true }));
  if (!isInBackground) openWindow();

  const parse = inWorld((text) => JSON.parse(text));
  const send = (name, value = null) =>
    run(() =>
      callable
        .get('RCTDeviceEventEmitter')()
        .emit(name, parse(JSON.stringify(value))),
    );
  return {
    ...views,
    /** Errors that would have ended the app. */
    errors,
    /** Promises that nobody listened to; a phone keeps quiet about them. */
    rejections,
    log,
    /** Calls of native functions without an answer of their own. */
    calls,
    requests,
    /** What the JavaScript looked for and the package does not have. Libraries look for much that they can do without. */
    unknown,
    shelf,
    world,
    screen: SCREEN,
    module: expoModule,
    resource,
    /** An event of the device, such as "hardwareBackPress". */
    send,
    /** The player of the last video view. */
    player: players.current,
    /** Swiped away and opened again while something keeps the process alive. */
    replaceWindow() {
      run(() => world.RN$stopSurface(rootTag));
      rootTag += 10;
      openWindow();
    },
    leaveApp() {
      timers.setResting(true);
      views.setSeen(false);
      send('appStateDidChange', { app_state: 'background' });
    },
    returnToApp() {
      views.setSeen(true);
      send('appStateDidChange', { app_state: 'active' });
      timers.setResting(false);
    },
    setConnected(isConnected) {
      network.setConnected(isConnected);
      send('netInfo.networkStatusDidChange', network.connection());
    },
    async until(holds, what) {
      for (const end = performance.now() + 120_000; !holds(); ) {
        if (performance.now() > end) {
          throw new Error(`not in time: ${what ?? holds}`, { cause: errors[0] ?? rejections[0] });
        }
        await new Promise((resolve) => setTimeout(resolve, 20));
      }
    },
  };
}
