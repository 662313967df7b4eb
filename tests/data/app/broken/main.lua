error "no game today"
