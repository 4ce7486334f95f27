// The SQLite package asks for its module's address while it loads. Metro answers from this registry, which it fills
// on pages but not in workers; so this file has to be a worker's first import.
Object.assign(globalThis, { __ExpoImportMetaRegistry: { url: self.location.href } });
